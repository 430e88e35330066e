#pragma once
#include <vector>

/// Keeps a list of all objects of a class, oldest first, so that drawing and rays need not search the tree.
template<class T> class Listed {
public:
    static const std::vector<T*>& all() { return list(); }
    Listed(const Listed&) = delete;

protected:
    explicit Listed(T* self) : self(self) { list().push_back(self); }
    ~Listed() { std::erase(list(), self); }

private:
    static std::vector<T*>& list() {
        static auto* objects = new std::vector<T*>;  // never destroyed: a world may end after the program's statics
        return *objects;
    }
    T* self;
};
