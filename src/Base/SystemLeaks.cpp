// What the leak check of a build with TORNIK_SANITIZE has to know of libraries that aren't ours. Every program has it.
#ifdef __SANITIZE_ADDRESS__
// The graphics driver stays loaded, so that what it holds on to is seen to be held.
extern "C" int dlclose(void*)
{
    return 0;
}

extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libfontconfig\n"     // keeps what it knows of the installed fonts until the end
           "leak:vorbis_info_init\n"; // isn't given back for a file that ends in its header
}
#endif
