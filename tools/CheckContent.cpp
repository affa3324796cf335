#include "engine/stage/Content.h"
#include "engine/stage/gallery/GalleryPages.h"
#include "game/LevelFlow.h"
#include "tools/check/ContentChecker.h"

#include <cstdlib>
#include <iostream>

// Finds what is wrong in content/, with the components and loaders that the game has.
int main()
{
    const std::filesystem::path content = Engine::ContentFolder();
    Vorsk::Game::LevelFlow flow(content);
    Engine::AddGallery(flow.Components);
    const auto mistakes = Engine::FindContentMistakes(content, {"audio", "levels", "tuning"}, flow.Assets);
    for (const std::string& mistake : mistakes)
        std::cout << mistake << "\n";
    return mistakes.empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}
