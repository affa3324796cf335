// The leak check at the end of a program can name, and so forgive, only libraries that are still loaded. This
// keeps those of the graphics and sound drivers.
extern "C" int dlclose(void*)
{
    return 0;
}
