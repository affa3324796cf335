/*
 * Bundles a gallery with inert implementations of the services around it, so that pages can open
 * without a real phone, shop or update service. The nested types answer every call at once with
 * empty or harmless values. The services are members of the same object as the gallery, which is
 * declared last: it is built after them and destroyed before them.
 */
#pragma once

#include "core/Random.h"
#include "engine/base/Application.h"
#include "engine/base/Clock.h"
#include "engine/base/Haptics.h"
#include "engine/base/Preferences.h"
#include "engine/stage/gallery/Gallery.h"
#include "online/VersionUpdateService.h"
#include "ui/screen/Navigation.h"

#include <filesystem>
#include <functional>
#include <string>

namespace Vorsk::Shared
{

// The gallery with what the game's own screens are built from: ./play --gallery.
class KitGallery
{
public:
    // Other folders may bring what their own pages need.
    explicit KitGallery(
        const std::filesystem::path& content,
        const std::function<void(Engine::ComponentRegistry&)>& addMore = [](Engine::ComponentRegistry&) {});

    // The reference points into this object, so it must not be kept longer than the KitGallery.
    Engine::Gallery& Gallery() { return _gallery; }

    static void AddComponents(Engine::ComponentRegistry& components);

private:
    // Its coins buy nothing.
    struct ClosedShop final : IShopController
    {
        void Start(bool, bool) override {}
    };

    struct PlainPhone final : Engine::IApplication
    {
        std::string Version() const override { return ""; }
        std::string DeviceModel() const override { return ""; }
        std::string DeviceId() const override { return ""; }
        // Reports success without opening anything, so callers take their normal path.
        bool OpenLink(const std::string&) override { return true; }
        void Quit() override {}
    };

    struct NewestVersion final : Online::IVersionUpdateService
    {
        Engine::Task<Online::Result<Online::ReleaseMetadata>> GetReleaseInfo() override
        {
            // Finishes without waiting for anything and hands back a default-constructed result.
            co_return Online::Result<Online::ReleaseMetadata>();
        }
        Engine::Task<bool> IsUpdateRequiredAsync(std::string) override { co_return false; }
        Engine::Task<> UpdateAsync() override { co_return; }
        void RedirectToAppStore() override {}
    };

    PlainPhone _phone;
    NewestVersion _versions;
    Engine::SystemClock _clock;
    Engine::NoHapticDevice _hapticDevice;
    Engine::MemoryPreferences _preferences;
    // The fixed seed starts the generator in the same state on each run.
    Core::MersenneTwisterRandom _random{1};
    EmptyNavigationController _navigation;
    ClosedShop _shop;
    // Keep this below the services: members are built in the order of their declaration and
    // destroyed in reverse.
    Engine::Gallery _gallery;
};

} // namespace Vorsk::Shared
