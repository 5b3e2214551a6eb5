#pragma once

// A function that is compiled twice: processors of the last ten years take twice as many numbers at once. What it calls
// must be inlined, or it would know only the narrow way.
#if defined(__x86_64__) && defined(__linux__) && !__has_feature(address_sanitizer)
#define FOR_WIDE_PROCESSORS __attribute__((target_clones("arch=x86-64-v3", "default")))
#else
#define FOR_WIDE_PROCESSORS
#endif
#define ALWAYS_INLINE __attribute__((always_inline))
