#include "engine/base/Files.h"
#include "engine/stage/sound/SoundRecipe.h"
#include "engine/stage/sound/WaveFile.h"

#include <exception>
#include <filesystem>
#include <iostream>

// bake-sound CONTENT NAME TARGET: cooks the recipe of one sound. A damaged one is reported and leaves no
// file, so that the game is silent there and the next build tries again.
int main(int count, char** arguments)
{
    if (count != 4)
    {
        std::cerr << "bake-sound CONTENT NAME TARGET\n";
        return 2;
    }
    const std::filesystem::path target = arguments[3];
    try
    {
        std::filesystem::remove(target);
        Engine::WriteFileSafely(target, Engine::ToWav(Engine::CookFile(arguments[1], arguments[2])));
    }
    catch (const std::exception& error)
    {
        std::cerr << error.what() << '\n';
    }
    return 0;
}
