// Read by the leak sanitizer: the platform's libraries keep a few bytes for the whole life of the program.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libglib-2.0.so\n"
           "leak:libfontconfig.so\n"
           "leak:_dri.so\n"
           "leak:libgallium\n"
           "leak:libEGL\n"
           "leak:libglapi.so\n"
           "leak:libLLVM\n";
}

#ifdef __SANITIZE_ADDRESS__
// A library that is gone has no name any more by which its leaks could be told from ours.
extern "C" int dlclose(void*);
extern "C" int dlclose(void*) { return 0; }

// The leak sanitizer takes a library's thread-local block that happens to begin 16 bytes into a page for one with a
// header, and crashes. Without this help it still finds these blocks, as the dynamic linker's.
extern "C" const char* __asan_default_options();
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
#endif
