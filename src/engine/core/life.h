#pragma once
#include <cstdint>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

/// Anything that the frame loop may destroy while others still refer to it.
class Living {
public:
    Living() : slot(takeSlot()), count(counts()[slot]) {}
    virtual ~Living() {
        ++counts()[slot];
        freeSlots().push_back(slot);
    }
    Living(const Living&) = delete;
    Living& operator=(const Living&) = delete;

private:
    template<class T> friend class Ref;
    static std::vector<uint32_t>& counts() {
        static auto* all = new std::vector<uint32_t>;
        return *all;
    }
    static std::vector<uint32_t>& freeSlots() {
        static auto* all = new std::vector<uint32_t>;
        return *all;
    }
    static uint32_t takeSlot() {
        if (freeSlots().empty()) {
            counts().push_back(1);
            return uint32_t(counts().size() - 1);
        }
        uint32_t slot = freeSlots().back();
        freeSlots().pop_back();
        return slot;
    }
    uint32_t slot, count;
};

std::string readableName(const std::type_info& type);  ///< as it stands in the source

/// Thrown by `->` on an empty reference. The frame loop catches it, so one faulty call ends, not the game.
struct Gone : std::runtime_error {
    explicit Gone(const std::type_info& pointerType);
};

/// A weak reference: reads as null once its object is destroyed. T may be an interface.
template<class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    template<class U, class = std::enable_if_t<std::is_convertible_v<U*, T*> && std::is_base_of_v<Living, U>>>
    Ref(U* target)
        : object(target), slot(target ? target->Living::slot : 0), count(target ? target->Living::count : 0) {}
    template<class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>> Ref(const Ref<U>& other)
        : object(other.get()), slot(other.slot), count(other.count) {}

    /// For interfaces, which are not Living themselves.
    Ref(Living& life, T* target) : object(target), slot(life.slot), count(life.count) {}

    T* get() const { return object && Living::counts()[slot] == count ? object : nullptr; }
    operator T*() const { return get(); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* live = get()) return *live;
        throw Gone(typeid(T*));  // of the pointer, so that T need only be announced
    }

private:
    template<class U> friend class Ref;
    T* object = nullptr;
    uint32_t slot = 0, count = 0;
};

/// Weak references by number. An index beyond the end gives an empty one.
template<class T> class RefList : public std::vector<Ref<T>> {
public:
    using std::vector<Ref<T>>::vector;
    Ref<T> operator[](size_t index) const {
        return index < this->size() ? std::vector<Ref<T>>::operator[](index) : Ref<T>();
    }
};
