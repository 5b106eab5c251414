#include <cstring>

#include <unistd.h>

/// How the address sanitizer works in all test programs; ASAN_OPTIONS still overrides it. By default it lets 256 MB of
/// freed memory pile up before it uses any again, so that a third of the processor time went into fresh pages. With 16
/// MB it still finds whatever uses memory soon after it was freed. The game's crash reports don't replace its handler
/// of the instruction that undefined behaviour ends in. Clang's runtime needs a program that names lines.
extern "C" const char* __asan_default_options();
extern "C" const char* __asan_default_options() {
    return "quarantine_size_mb=16:allocator_release_to_os_interval_ms=-1:malloc_context_size=16:handle_sigill=2:"
           "external_symbolizer_path=/usr/bin/addr2line";
}

extern "C" [[gnu::weak]] const char* __asan_get_report_description();

/// Comes before each report. The one of undefined behaviour only says "ILL".
extern "C" void __asan_on_error();
extern "C" void __asan_on_error() {
    if (!__asan_get_report_description || std::strcmp(__asan_get_report_description(), "signal") != 0) return;
    constexpr char Words[] =
        "Undefined behaviour in the line of #0 below: an overflow, a shift too far, a division by zero, an index\n"
        "out of bounds, a null or misaligned pointer, a bool or enum without a valid value, or a missing return.\n";
    [[maybe_unused]] ssize_t written = write(STDERR_FILENO, Words, sizeof Words - 1);
}
