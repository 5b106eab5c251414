/// How the address sanitizer works in all test programs; ASAN_OPTIONS still overrides it. By default it lets 256 MB of
/// freed memory pile up before it uses any again, so that a third of the processor time went into fresh pages. With 16
/// MB it still finds whatever uses memory soon after it was freed.
extern "C" const char* __asan_default_options();
extern "C" const char* __asan_default_options() {
    return "quarantine_size_mb=16:allocator_release_to_os_interval_ms=-1:malloc_context_size=16";
}
