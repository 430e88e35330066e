/*
 * Puts readable type names into error messages.
 */
#include "engine/core/life.h"
#include <cstdlib>
#include <cxxabi.h>
#include <memory>

std::string readableName(const std::type_info& type) {
    // The demangled name is allocated with malloc, hence std::free; on failure it is null and the
    // raw name is returned.
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : type.name();
}

Gone::Gone(const std::type_info& pointerType)
    : std::runtime_error("an empty or dead reference was used, of the type " + readableName(pointerType)) {}
