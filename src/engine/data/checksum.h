#pragma once
#include <cstdint>
#include <string>
#include <string_view>

/// FNV-1a. It tells damage and mix-ups, and stops no forger.
inline std::string checksum(std::string_view bytes) {
    uint64_t sum = 14695981039346656037u;
    for (unsigned char byte : bytes) sum = (sum ^ byte) * 1099511628211u;
    return std::to_string(sum);
}
