// Read by the leak sanitizer: the platform's libraries keep a few bytes for the whole life of the program.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() { return "leak:libglib-2.0.so"; }
