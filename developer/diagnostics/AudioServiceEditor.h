/*
 * Declares a component for loading banks and playing their events, and a scene that creates a page
 * with it and removes the page at its end. Construct has to come before OnStart, which already
 * reads the banks from the audio service.
 */
#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Dropdown.h"
#include "scenes/SceneLoader.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

namespace Vorsk::Audio
{
class AudioBankLoader;
class IAudioService;
} // namespace Vorsk::Audio

namespace Vorsk::Developer
{

// Plays any sound of the game.
class AudioServiceEditor : public Engine::Component
{
public:
    Engine::Ref<Engine::Dropdown> _dropdownEvents;
    std::vector<Engine::Ref<Shared::ButtonView>> _bankButtons; // whose labels name the banks
    Engine::Ref<Shared::ButtonView> _playButton;
    Engine::Ref<Shared::ButtonView> _closeButton;

    // Its sounds can be chosen from then on.
    void LoadBank_Click(std::string bankName);
    void Play();

    void Construct(Audio::IAudioService& audioService, Audio::AudioBankLoader& bankLoader);
    void OnStart() override;

private:
    Engine::Task<> LoadBankAsync(std::string bankName);
    void FillDropdown();

    Audio::IAudioService* _audioService = nullptr;
    Audio::AudioBankLoader* _bankLoader = nullptr;
    // Covers the bank buttons and the play button; the close button is connected by the scene.
    std::vector<Engine::Connection> _clicks;
};
// Only the four references to controls are described; the services come through Construct.
BOOST_DESCRIBE_STRUCT(AudioServiceEditor, (), (_dropdownEvents, _bankButtons, _playButton, _closeButton))

// A scene with nothing but that.
class AudioTestScene final : public Shared::IScene
{
public:
    explicit AudioTestScene(Engine::Scope& app);
    ~AudioTestScene() override { _page.Destroy(); }

    void Start() override;

private:
    Engine::Scope& _app;
    // Has to be declared before _left, whose initialiser searches the page for the close button.
    Engine::Object& _page;
    Engine::Connection _left;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Developer
