#include "engine/app/content_store.h"

#include "engine/app/engine.h"

namespace engine {

Stream<std::vector<std::string>> ContentStore::CheckForUpdates() { return Return(std::vector<std::string>()); }
Stream<Unit> ContentStore::Update() { return ReturnUnit(); }
Stream<std::int64_t> ContentStore::SizeOf(const std::string&) { return Return<std::int64_t>(0); }
Stream<std::vector<ContentStore::Location>> ContentStore::LocationsOf(const std::string&)
{
    return Return(std::vector<Location>());
}
Stream<ContentStore::Progress> ContentStore::Download(const Location&) { return Return(Progress()); }
bool ContentStore::Clear() { return true; }

namespace {

struct Current {
    std::unique_ptr<ContentStore> store = std::make_unique<ContentStore>();
};

}

ContentStore& Downloads() { return *Own<Current>().store; }
void SetDownloads(std::unique_ptr<ContentStore> store) { Own<Current>().store = std::move(store); }

}
