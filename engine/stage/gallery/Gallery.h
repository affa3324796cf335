#pragma once

#include "engine/base/Container.h"
#include "engine/stage/Assets.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/sound/SoundOutput.h"

#include <filesystem>
#include <functional>
#include <string>

namespace Engine
{

class GalleryPages;

// What a game shows besides.
struct GalleryAdditions
{
    std::string Template = "gallery/Gallery"; // names the pages
    std::function<void(ComponentRegistry&)> AddComponents = [](ComponentRegistry&) {};
    Installer Install = [](ContainerBuilder&) {};
};

// What the stage can do, a page for each subject, to look at and to listen to: ./play --gallery. Tests
// compare the pages with pictures.
class Gallery
{
public:
    explicit Gallery(const std::filesystem::path& content, const GalleryAdditions& additions = {});
    ~Gallery();
    Gallery(const Gallery&) = delete;
    Gallery& operator=(const Gallery&) = delete;

    GalleryPages& Pages();

    Engine::Assets Assets;
    ComponentRegistry Components;
    Localization Texts;
    Engine::Stage Stage;

private:
    SoundOutput _sound;
    Scope _services;
    Connection _focusChanged;
};

} // namespace Engine
