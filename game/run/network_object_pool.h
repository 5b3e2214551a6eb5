#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/net/netplay.h"
#include "framework/assets/catalog_assets_manager.h"

namespace Orvane {

// Makes and takes back the objects that all members of a run share. Others may only ask for what was loaded before the
// run, never for a path of their own.
class NetworkObjectPool : public net::NetplayPool {
public:
    ~NetworkObjectPool() override;

    Stream<Unit> PreLoad(const std::vector<std::string>& paths);             // built in
    Stream<Unit> PreLoadCatalog(const std::vector<std::string>& addresses);  // downloaded

    bool Has(const std::string& address) const { return _templates.contains(address); }
    const Entity& GetTemplate(const std::string& address) const;
    void ForEach(const Function<void(const Entity&)>& call) const;
    bool IsAnybodys(const std::string& address) const override;  // parties; all else is the host's
    Entity* Instantiate(const std::string& address) override;  // switched off, and named with its address
    void Destroy(Entity& entity) override;                     // gimmicks wait here for their next use

private:
    std::map<std::string, Asset<Entity>> _templates;
    std::vector<Ref<Entity>> _gimmicks;
};

}
