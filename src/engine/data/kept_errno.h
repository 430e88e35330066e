#pragma once
#include <cerrno>

/// Whoever tidies up after a failure keeps its reason in `errno`.
class KeptErrno {
public:
    ~KeptErrno() { errno = reason; }

private:
    int reason = errno;
};
