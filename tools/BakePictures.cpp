#include "tools/bake/Pictures.h"

#include <cstdlib>
#include <exception>
#include <iostream>

// bake-pictures SOURCE TARGET DENSITY FLAGS: draws the SVG pictures of a folder into atlases, and the flags
// of a typeface.
int main(int count, char** arguments)
{
    if (count != 5)
    {
        std::cerr << "bake-pictures SOURCE TARGET DENSITY FLAGS\n";
        return 2;
    }
    try
    {
        Engine::BakePictures(arguments[1], arguments[2], std::strtof(arguments[3], nullptr), arguments[4],
                             std::cerr);
        return 0;
    }
    catch (const std::exception& error)
    {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
