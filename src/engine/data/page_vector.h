#pragma once
#include <memory>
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
        madvise(pages, count * sizeof(T), MADV_HUGEPAGE);  // a virtual machine takes long for each small one
        return static_cast<T*>(pages);
    }
    /// New pages are zeroes, so that elements without a value need not be touched. (After a `clear` they are not.)
    template<class Made, class... Values> void construct(Made* place, Values&&... values) {
        if constexpr (sizeof...(Values) > 0 || !std::is_trivially_default_constructible_v<Made>)
            std::construct_at(place, std::forward<Values>(values)...);
    }
    void deallocate(T* pages, size_t count) { munmap(pages, count * sizeof(T)); }
};

/// For buffers of megabytes. Room that is reserved but never written costs nothing.
template<class T> using PageVector = std::vector<T, PageAllocator<T>>;
