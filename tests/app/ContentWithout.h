/*
 * Fills a temporary folder with links to the game's content, leaving out one file, so that a game
 * can be started without it.
 */
#pragma once

#include "engine/base/TemporaryFolder.h"
#include "engine/stage/Content.h"

#include <filesystem>

namespace Vorsk::Shared
{

// All that the game has but one file.
class ContentWithout
{
public:
    explicit ContentWithout(const std::filesystem::path& file)
    {
        std::filesystem::path folder;
        // For "a/b.png" the first round links all but "a", and the second makes a real folder "a"
        // and links all in it but "b.png".
        for (const std::filesystem::path& missing : file)
        {
            std::filesystem::create_directory(Folder() / folder);
            for (const auto& entry : std::filesystem::directory_iterator(Engine::ContentFolder() / folder))
                if (const auto name = entry.path().filename(); name != missing)
                    std::filesystem::create_symlink(entry.path(), Folder() / folder / name);
            folder /= missing;
        }
    }

    std::filesystem::path Folder() const { return _folder / ""; }

private:
    Engine::TemporaryFolder _folder;
};

} // namespace Vorsk::Shared
