/*
 * Hands out large pieces from one reserved range of addresses and leaves the small ones, and those
 * that find no gap, to malloc. Arena keeps the gaps ordered by offset and the taken pieces with
 * their sizes, both under one mutex. The address alone tells where a piece came from, so GiveBack
 * needs neither a size nor a mark.
 */
#include "engine/core/large_memory.h"

#include <sys/mman.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <map>
#include <mutex>
#include <thread>
#include <unordered_map>

namespace engine {

namespace {

constexpr std::size_t Smallest = 64 << 10;  // what is worth a place of its own
constexpr std::size_t Step = 4 << 10;
constexpr std::size_t Reach = std::size_t(1) << 30;  // of addresses; memory is taken only where something lies
constexpr std::size_t LargePage = 2 << 20;

#if __has_feature(address_sanitizer)
constexpr bool IsWatched = true;  // by who must see each piece to find who writes beyond it
#else
constexpr bool IsWatched = false;
#endif

class Arena {
public:
    static Arena& Instance()
    {
        static Arena& one = *new Arena;  // outlives all that gives back to it
        return one;
    }

    bool Holds(const void* at) const
    {
        const auto address = reinterpret_cast<std::uintptr_t>(at), begin = reinterpret_cast<std::uintptr_t>(_begin);
        // Needs no lock, because the start is set in the constructor and does not change
        // afterwards. It is null if the reservation failed, and then nothing belongs here.
        return _begin && address >= begin && address < begin + Reach;
    }

    // The first gap that is wide enough, so that all stays close together; none when it is full.
    void* Take(std::size_t bytes)
    {
        const std::lock_guard lock(_mutex);
        // Rounded up to whole steps: 70000 bytes take 18 steps, 73728 bytes. So each offset stays
        // a multiple of 4 KiB.
        const std::size_t size = (bytes + Step - 1) / Step * Step;
        const auto gap = std::ranges::find_if(_gaps, [&](const auto& one) { return one.second >= size; });
        if (gap == _gaps.end()) return nullptr;
        const auto [at, width] = *gap;
        _gaps.erase(gap);
        if (width > size) _gaps.emplace(at + size, width - size);
        _taken.emplace(at, size);
        _used += size;
        return _begin + at;
    }

    void GiveBack(void* piece)
    {
        const std::lock_guard lock(_mutex);
        const auto taken = _taken.find(static_cast<std::byte*>(piece) - _begin);
        // Copied, because the entry is erased next. The piece must be one that Take gave out and
        // that is still taken.
        auto [at, size] = *taken;
        _taken.erase(taken);
        _used -= size;
        auto after = _gaps.lower_bound(at);
        // Joins the gaps on both sides, so that no two gaps ever touch. With gaps at 0 and 8 KiB,
        // each 4 wide, a piece of 4 given back at 4 first grows to 8 and then widens the gap at 0
        // to 12.
        if (after != _gaps.end() && at + size == after->first) {
            size += after->second;
            after = _gaps.erase(after);
        }
        if (after != _gaps.begin()) {
            const auto before = std::prev(after);
            if (before->first + before->second == at) {
                before->second += size;
                return;
            }
        }
        _gaps.emplace(at, size);
    }

    std::size_t SizeOf(const void* piece)
    {
        const std::lock_guard lock(_mutex);
        // The rounded size, which may be more than was asked for.
        return _taken.at(static_cast<const std::byte*>(piece) - _begin);
    }

    std::size_t Used()
    {
        const std::lock_guard lock(_mutex);
        return _used;
    }

    void WarmUp(std::size_t bytes)
    {
#ifdef MADV_POPULATE_WRITE
        if (!_begin) return;
        // The thread may run on by itself, since the arena is never destroyed.
        std::thread([begin = _begin, bytes = std::min(bytes, Reach)] {
            for (std::size_t at = 0; at < bytes; at += LargePage) {
                madvise(begin + at, LargePage, MADV_POPULATE_WRITE);  // leaves alone what somebody has written
            }
        }).detach();
#endif
    }

    void Trim()
    {
        // MADV_DONTNEED discards the content, so no gap may be taken while its pages are handed
        // back.
        const std::lock_guard lock(_mutex);
        for (const auto& [at, size] : _gaps) {
            // Only whole pages: what lies beside the gap would lose its large one.
            const std::size_t from = (at + LargePage - 1) / LargePage * LargePage;
            // A gap from 1 to 5 MiB gives back 2 to 4; one without a whole large page gives back
            // nothing.
            const std::size_t to = (at + size) / LargePage * LargePage;
            if (from < to) madvise(_begin + from, to - from, MADV_DONTNEED);
        }
    }

private:
    Arena()
    {
        void* const all = mmap(nullptr, Reach + LargePage, PROT_READ | PROT_WRITE,
                               MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
        if (all == MAP_FAILED) return;  // the heap will do
        const auto address = reinterpret_cast<std::uintptr_t>(all);
        // Moves up to the next large page: 5 MiB becomes 6. The outer remainder keeps an aligned
        // address where it is, and the extra page in the mapping leaves the full reach behind the
        // new start.
        _begin = static_cast<std::byte*>(all) + (LargePage - address % LargePage) % LargePage;
        madvise(_begin, Reach, MADV_HUGEPAGE);
        _gaps.emplace(0, Reach);
    }

    std::byte* _begin = nullptr;
    std::mutex _mutex;
    std::map<std::size_t, std::size_t> _gaps;  // from where, how wide
    std::unordered_map<std::size_t, std::size_t> _taken;
    std::size_t _used = 0;
};

}

void* LargeMemory::Take(std::size_t bytes)
{
    if (!IsWatched && bytes >= Smallest) {
        if (void* piece = Arena::Instance().Take(bytes)) return piece;
    }
    return std::malloc(bytes);
}

void LargeMemory::GiveBack(void* piece)
{
    // Null lies outside the arena and so reaches free, which ignores it.
    if (Arena::Instance().Holds(piece)) {
        Arena::Instance().GiveBack(piece);
    } else {
        std::free(piece);
    }
}

std::size_t LargeMemory::SizeOf(const void* piece)
{
    return Arena::Instance().Holds(piece) ? Arena::Instance().SizeOf(piece) : 0;
}
std::size_t LargeMemory::Used() { return Arena::Instance().Used(); }
void LargeMemory::WarmUp(std::size_t bytes)
{
    if (!IsWatched) Arena::Instance().WarmUp(bytes);
}
void LargeMemory::Trim() { Arena::Instance().Trim(); }

}
