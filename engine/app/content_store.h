#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/exception.h"
#include "engine/rx/stream.h"

namespace engine {

// A download that failed, with the words of whoever carried it.
ENGINE_EXCEPTION(RemoteProviderException, Exception)
// The list of what there is couldn't be brought up to date.
ENGINE_EXCEPTION(CatalogException, Exception)

// Where content comes from that isn't on the device yet. This one stands for a game that has all of it: nothing is ever
// newer or missing. One that downloads takes its place.
class ContentStore {
public:
    struct Location {
        std::string address;
        std::size_t dependencies = 0;  // equal for those that come with the same files
    };
    struct Progress {
        std::int64_t total = 0;  // bytes, with those that were there before
        std::int64_t done = 0;
    };

    virtual ~ContentStore() = default;

    virtual Stream<std::vector<std::string>> CheckForUpdates();  // the catalogs that are newer elsewhere
    virtual Stream<Unit> Update();
    virtual Stream<std::int64_t> SizeOf(const std::string& label);  // bytes that are still missing
    virtual Stream<std::vector<Location>> LocationsOf(const std::string& label);
    virtual Stream<Progress> Download(const Location& location);  // once at the start, each frame, and at the end
    virtual bool Clear();                                         // forgets what was downloaded; may refuse
};

ContentStore& Downloads();
void SetDownloads(std::unique_ptr<ContentStore> store);

}
