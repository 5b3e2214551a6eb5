#include "engine/render/drafts.h"

#include <algorithm>

namespace engine {

Drafts::~Drafts()
{
    {
        const std::lock_guard lock(_mutex);
        _isOver = true;
    }
    _change.notify_all();
    for (std::thread& core : _cores) core.join();
}

void Drafts::Add(std::string_view key, Draft draft)
{
    if (!_all.emplace(key).second) return;
    if (_cores.empty()) {
        const int others = std::clamp(static_cast<int>(std::thread::hardware_concurrency()) - 1, 1, 3);
        for (int i = 0; i < others; ++i) _cores.emplace_back([this] { DrawUntilTheEnd(); });
    }
    {
        const std::lock_guard lock(_mutex);
        _waiting.emplace_back(key, std::move(draft));
    }
    _change.notify_all();
}

std::optional<Draft> Drafts::TakeBack(std::string_view key)
{
    const std::lock_guard lock(_mutex);
    const auto found = std::ranges::find(_waiting, key, &std::pair<std::string, Draft>::first);
    if (found == _waiting.end()) return std::nullopt;
    std::optional<Draft> draft(std::move(found->second));
    _all.erase(found->first);
    _waiting.erase(found);
    return draft;
}

std::vector<Drafts::Drawn> Drafts::TakeDrawn()
{
    if (_all.empty()) return {};
    std::vector<Drawn> drawn;
    {
        const std::lock_guard lock(_mutex);
        drawn.swap(_drawn);
    }
    for (const auto& [key, bitmap] : drawn) _all.erase(key);
    return drawn;
}

std::vector<Drafts::Drawn> Drafts::WaitForAll()
{
    if (!_all.empty()) {
        std::unique_lock lock(_mutex);
        _change.wait(lock, [this] { return _drawn.size() == _all.size(); });
    }
    return TakeDrawn();
}

void Drafts::DrawUntilTheEnd()
{
    std::unique_lock lock(_mutex);
    while (true) {
        _change.wait(lock, [this] { return _isOver || !_waiting.empty(); });
        if (_isOver) return;
        auto [key, draft] = std::move(_waiting.front());
        _waiting.pop_front();
        lock.unlock();
        Bitmap bitmap = draft.Draw();
        draft = {};
        lock.lock();
        _drawn.emplace_back(std::move(key), std::move(bitmap));
        _change.notify_all();
    }
}

}
