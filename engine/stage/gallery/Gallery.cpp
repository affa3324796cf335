#include "engine/stage/gallery/Gallery.h"

#include "engine/stage/Content.h"
#include "engine/stage/DataReader.h"
#include "engine/stage/Font.h"
#include "engine/stage/gallery/GalleryPages.h"
#include "engine/stage/interface/EventSystem.h"
#include "engine/stage/interface/Interface.h"
#include "engine/stage/motion/Motion.h"
#include "engine/stage/sound/Sounds.h"

namespace Engine
{

Gallery::Gallery(const std::filesystem::path& content, const GalleryAdditions& additions)
    : Texts(content / "texts", "en")
    , _sound(ReadRecordFile<MixerSettings>(content, "audio/mixer.json", Assets), Stage.RealClock)
    , _services(
          [&](ContainerBuilder& builder)
          {
              builder.Instance(Assets);
              builder.Instance(Texts);
              builder.Instance(_sound).As<ISoundDevice>();
              builder.Instance(Stage);
              builder.Instance(Stage.Clock);
              additions.Install(builder);
          })
{
    AddPictures(Assets, content);
    AddClips(Assets, content);
    AddSkeletons(Assets, content);
    AddSounds(Assets, content);
    AddTemplates(Assets, content, Components);
    AddDrawing(Components);
    AddInterface(Components);
    AddMotion(Components);
    AddFigures(Components);
    AddGallery(Components);
    additions.AddComponents(Components);
    _focusChanged = Stage.Screen.FocusChanged.Connect([this](bool hasFocus) { _sound.SetPaused(!hasFocus); });
    Stage.SortingLayers = {"Default", "Front"};
    Stage.DefaultFont = Assets.Load<Font>("round");
    Stage.Root().SetServices(_services);
    Stage.Root().AddChild("Touches").Add<EventSystem>();
    Stage.Instantiate(Assets.Load<Template>(additions.Template), Stage.Root());
}

// Sounds end before the loudspeakers.
Gallery::~Gallery()
{
    Stage.Root().DestroyChildren();
}

GalleryPages& Gallery::Pages()
{
    return Stage.Root().GetInTree<GalleryPages>();
}

} // namespace Engine
