#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Orvane {

// What a menu is opened with, beside its name.
struct TransitionData {
    std::map<std::string, std::string> Data;
};

// A menu of the home scene, on the root of its template. It is asked to load while it is still hidden, and shown when
// the stream yields: once at least.
class ILoadableMenu {
public:
    virtual ~ILoadableMenu() = default;
    virtual Stream<Unit> Load() { return ReturnUnit(); }
    virtual Stream<Unit> Load(const TransitionData&) { return Load(); }

    // What it shows first, and so wants to have on the device. Nothing is fetched before somebody subscribes.
    using LoadList = std::vector<Stream<Unit>>;
    virtual Stream<LoadList> GetPreLoaders() { return Return(LoadList()); }
};

}
