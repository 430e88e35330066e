#pragma once
// EACH(M, x, a, b, c) writes M(x, a) M(x, b) M(x, c), for up to 80 names.
#define EACH(macro, with, ...) __VA_OPT__(EACH_81(EACH_STEP(macro, with, __VA_ARGS__)))
#define EACH_STEP(macro, with, first, ...)                                                                             \
    macro(with, first) __VA_OPT__(EACH_NEXT EACH_PARENTHESES(macro, with, __VA_ARGS__))
#define EACH_NEXT() EACH_STEP
#define EACH_PARENTHESES ()
#define EACH_81(...) EACH_27(EACH_27(EACH_27(__VA_ARGS__)))
#define EACH_27(...) EACH_9(EACH_9(EACH_9(__VA_ARGS__)))
#define EACH_9(...) EACH_3(EACH_3(EACH_3(__VA_ARGS__)))
#define EACH_3(...) EACH_1(EACH_1(EACH_1(__VA_ARGS__)))
#define EACH_1(...) __VA_ARGS__
