#include <cstring>

#include <google/protobuf/stubs/common.h>
#include <unistd.h>

/// Default options of the address sanitizer for all test programs and fuzzers. ASAN_OPTIONS overrides them. The
/// sanitizer normally keeps 256 MB of freed memory before it reuses any, which cost a third of the processor time. 16
/// MB still detect accesses soon after memory was freed. handle_sigill keeps the sanitizer's report for undefined
/// behaviour, which the game's crash reports would otherwise replace. Clang's runtime needs a symbolizer to print line
/// numbers. Headers of protobuf 30 and later mark the unused memory of lists, but the library is built without the
/// sanitizer and doesn't know the marks, so detect_container_overflow is off with them.
extern "C" const char* __asan_default_options();
extern "C" const char* __asan_default_options() {
    return "quarantine_size_mb=16:allocator_release_to_os_interval_ms=-1:malloc_context_size=16:handle_sigill=2:"
           "external_symbolizer_path=/usr/bin/addr2line:print_suppressions=0"
#if GOOGLE_PROTOBUF_VERSION >= 6030000
           ":detect_container_overflow=0"
#endif
        ;
}

/// Leaks that aren't reported. Mesa 25 loses some memory when it starts its cache of compiled shaders. Mesa's library
/// has few names, and this one is the nearest to the code that does it. Mesa 26 doesn't free its data about the display
/// when the program ends. D-Bus loses some memory if there is no session bus. The name of its whole library would also
/// hide leaks of the game's own messages.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() {
    return "leak:vdp_imp_device_create_x11\n"
           "leak:libEGL_mesa\n"
           "leak:_dbus_pipe_invalidate\n";
}

extern "C" [[gnu::weak]] const char* __asan_get_report_description();

/// Explains reports of undefined behaviour, which otherwise only say "ILL". The sanitizer calls it before each report.
extern "C" void __asan_on_error();
extern "C" void __asan_on_error() {
    if (!__asan_get_report_description || std::strcmp(__asan_get_report_description(), "signal") != 0) return;
    constexpr char Words[] =
        "Undefined behaviour in the line of #0 below: an overflow, a shift too far, a division by zero, an index\n"
        "out of bounds, a null or misaligned pointer, a bool or enum without a valid value, or a missing return.\n";
    [[maybe_unused]] ssize_t written = write(STDERR_FILENO, Words, sizeof Words - 1);
}
