#pragma once

#include <cstddef>
#include <new>

namespace engine {

// Memory for pictures: large pieces that come and go. The system charges for each fresh page when it is first touched,
// which was half of what a large drawing took. Here it comes in the largest pages that the system has, apart from the
// small things of the heap, and what was given back is handed out again while it is warm.
class LargeMemory {
public:
    static void* Take(std::size_t bytes);  // small pieces come from the heap; null if there is nothing left
    static void GiveBack(void*);
    static std::size_t SizeOf(const void*);  // 0 for what lies on the heap
    static std::size_t Used();
    static void WarmUp(std::size_t bytes);  // touches so many meanwhile, before a frame has to
    static void Trim();                     // hands what nobody uses to the system
};

template<class T> struct LargeAllocator {
    using value_type = T;

    LargeAllocator() = default;
    template<class U> LargeAllocator(const LargeAllocator<U>&) {}

    T* allocate(std::size_t count)
    {
        void* const taken = LargeMemory::Take(count * sizeof(T));
        if (!taken) throw std::bad_alloc();
        return static_cast<T*>(taken);
    }
    void deallocate(T* one, std::size_t) { LargeMemory::GiveBack(one); }
    bool operator==(const LargeAllocator&) const { return true; }
};

}
