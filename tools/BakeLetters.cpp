#include "tools/bake/Letters.h"

#include <exception>
#include <iostream>

// bake-letters TYPEFACE TARGET: draws the common letters of a typeface.
int main(int count, char** arguments)
{
    if (count != 3)
    {
        std::cerr << "bake-letters TYPEFACE TARGET\n";
        return 2;
    }
    try
    {
        Engine::BakeLetters(arguments[1], arguments[2]);
        return 0;
    }
    catch (const std::exception& error)
    {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
