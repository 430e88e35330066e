#pragma once
#include <new>
#include <sys/mman.h>
#include <vector>

/// Takes whole pages from the system and gives them back at once. The renderer makes the heap keep all that is freed,
/// and each thread has a heap of its own: megabytes that come and go there would add up for good.
template<class T> struct PageAllocator {
    using value_type = T;

    PageAllocator() = default;
    template<class Other> PageAllocator(const PageAllocator<Other>&) {}
    bool operator==(const PageAllocator&) const = default;

    T* allocate(size_t count) {
        void* pages = mmap(nullptr, count * sizeof(T), PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
        if (pages == MAP_FAILED) throw std::bad_alloc();
        return static_cast<T*>(pages);
    }
    void deallocate(T* pages, size_t count) { munmap(pages, count * sizeof(T)); }
};

/// For buffers of megabytes. Room that is reserved but never written costs nothing.
template<class T> using PageVector = std::vector<T, PageAllocator<T>>;
