/*
 * Sets up a gallery of interface parts that runs without the rest of the game. The constructor
 * hands the gallery a template and two callbacks: one registers the component types, the other
 * fills the container with services. Many services are the object's own members, registered under
 * the interfaces that screens ask for, while pets, avatars, names and sprites are read with the
 * help of the content folder.
 */
#include "ui/gallery/KitGallery.h"

#include "core/DateTimeProvider.h"
#include "core/VorskHaptics.h"
#include "engine/base/JsonFile.h"
#include "engine/stage/DataReader.h"
#include "people/RandomProfileSettings.h"
#include "people/avatars/Registration.h"
#include "people/avatars/editor/Registration.h"
#include "people/pets/Registration.h"
#include "people/pets/creator/Registration.h"
#include "ui/controls/Registration.h"
#include "ui/effects/Registration.h"
#include "ui/gallery/AvatarPages.h"
#include "ui/gallery/KitPages.h"
#include "ui/gallery/PetPages.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/popups/Registration.h"
#include "ui/tutorial/Registration.h"
#include "ui/views/Registration.h"

#include <memory>

namespace Vorsk::Shared
{

// Both callbacks capture by reference, so content and addMore must still be alive whenever the
// gallery calls them.
KitGallery::KitGallery(const std::filesystem::path& content,
                       const std::function<void(Engine::ComponentRegistry&)>& addMore)
    : _gallery(content,
               {.Template = "kit/gallery/Gallery",
                .AddComponents =
                    [&](Engine::ComponentRegistry& components)
                {
                    // The gallery's own components go in first, then whatever the caller adds.
                    AddComponents(components);
                    addMore(components);
                },
                .Install =
                    [&](Engine::ContainerBuilder& builder)
                {
                    // The members from here on take the place of the phone, the clock, the shop
                    // and the like, each found by its interface and not by its own type.
                    builder.Instance(_phone).As<Engine::IApplication>();
                    builder.Instance(_versions).As<Online::IVersionUpdateService>();
                    builder.Instance(_clock).As<Engine::IClock>();
                    builder.Single<Core::RealDateTimeProvider>().As<Core::IDateTimeProvider>();
                    builder.Instance(_hapticDevice).As<Engine::IHapticDevice>();
                    builder.Instance(_preferences).As<Engine::IPreferences>();
                    builder.Instance(_random).As<Core::RandomSource>();
                    builder.Instance(_navigation).As<INavigation>();
                    builder.Instance(_shop).As<IShopController>();
                    builder.Single<Core::VorskHaptics>();
                    builder.Single<LocalizationUtil>();
                    InstallPets(builder, content);
                    InstallAvatars(builder, content);
                    // The names are read right here, while the container is being filled, so
                    // names.json must be in the content folder even if no screen asks for a
                    // profile.
                    builder.Instance(std::make_unique<RandomProfileSettings>(
                        Engine::ReadJsonFile<RandomProfileSettings>(content / "names.json")));
                    // The sprite table is read inside a factory, because its record needs the
                    // Assets of a finished scope. The path is captured by value, so the factory
                    // does not depend on the constructor's argument.
                    builder.Single<UISpriteLookup>(
                        [content](Engine::Scope& services)
                        {
                            return std::make_unique<UISpriteLookup>(Engine::ReadRecordFile<UISpriteLookup>(
                                content, "lookups/UISprites.json", services.Get<Engine::Assets>()));
                        });
                }})
{
}

// Can run while the gallery member is still being constructed, so it should touch nothing but the
// registry. A new group of components for the gallery is added here, next to the pages that show
// it.
void KitGallery::AddComponents(Engine::ComponentRegistry& components)
{
    AddControls(components);
    AddSharedPopups(components);
    AddViews(components);
    AddCanvasEffects(components);
    AddTutorial(components);
    AddKitPages(components);
    AddPets(components);
    AddPetCreator(components);
    AddPetPages(components);
    AddAvatars(components);
    AddAvatarEditor(components);
    AddAvatarPages(components);
}

} // namespace Vorsk::Shared
