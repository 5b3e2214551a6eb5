#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "engine/core/date_time.h"
#include "game/data/user/user_data.h"
#include "service/game/content.h"
#include "tools/month/device.h"
#include "tools/month/diary.h"

namespace tools {

using Goods = std::map<std::string, std::int64_t>;  // counts by the things' names
constexpr const char* Gold = "ゴールド";
std::int64_t CountOf(const Goods& goods, const std::string& name);

// What somebody owns, and how he asks the services for anything. He has them to himself, and they go by his clock.
class Account {
public:
    explicit Account(std::uint64_t seed);
    Account(const Account&) = delete;
    Account& operator=(const Account&) = delete;

    // Nothing if they refuse. After each answer he looks up what he owns, so references into Data() end with a call.
    template<class Answer, class Asked> std::optional<Answer> Ask(const std::string& function, const Asked& asked)
    {
        auto answer = _device.Call<Answer>(function, asked);
        if (_device.refusal != 0) return {};
        LookUp();
        return answer;
    }
    void LookUp();

    const Orvane::UserData& Data() const { return _data; }
    const std::string& Player() const { return _device.player; }
    Orvane::OwnedCharacter FindHero(const std::string& id) const;
    int Held(const std::string& material) const;
    const Goods& Owned() const { return _owned; }
    const std::map<std::string, Flow>& Flows() const { return _flows; }  // of each thing, since the start

    const Orvane::MasterTables& Tables() const { return _content.Tables; }
    template<class T> const T& Table() const { return Tables().Get<T>(); }
    std::string NameOf(const std::string& item) const;

    engine::DateTime now{2024, 4, 30, 15, 0, 0, engine::DateTimeKind::Utc};
    bool isStill = false;  // while he takes what comes without a run

private:
    Goods Count() const;

    const service::Content _content{"content"};
    service::Services _services;
    Device _device{_services};
    Orvane::UserData _data;
    Goods _owned;
    std::map<std::string, Flow> _flows;
};

}
