#include "tools/bake/Pictures.h"

#include <cstdlib>
#include <exception>
#include <iostream>

// bake-pictures SOURCE TARGET DENSITY: draws the SVG pictures of a folder into atlases.
int main(int count, char** arguments)
{
    if (count != 4)
    {
        std::cerr << "bake-pictures SOURCE TARGET DENSITY\n";
        return 2;
    }
    try
    {
        Engine::BakePictures(arguments[1], arguments[2], std::strtof(arguments[3], nullptr), std::cerr);
        return 0;
    }
    catch (const std::exception& error)
    {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
