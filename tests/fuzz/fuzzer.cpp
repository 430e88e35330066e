#include "engine/core/log.h"
#include "fuzz/outside_texts.h"
#include <cstdlib>

// The fuzzer draws nothing and links no fonts.
namespace fonts {
void setLanguage(const std::string&) {}
}

extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size) {
    logs::printed = logs::Level::fault;
    if (!survivesOutsideTexts({data, size})) std::abort();
    return 0;
}
