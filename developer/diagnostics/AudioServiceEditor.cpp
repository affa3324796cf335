/*
 * Loads sound banks at the press of a button, plays the event chosen in a dropdown, and puts both
 * on a page that forms a scene. The dropdown is filled from the banks the audio service holds,
 * once at the start and again after each load. Playing takes the chosen text as the id of the
 * event.
 */
#include "developer/diagnostics/AudioServiceEditor.h"

#include "core/audio/AudioBankLoader.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Stage.h"
#include "scenes/AudioBanks.h"
#include "scenes/loading/LoadingScreen.h"

#include <utility>

namespace Vorsk::Developer
{

void AudioServiceEditor::Construct(Audio::IAudioService& audioService, Audio::AudioBankLoader& bankLoader)
{
    _audioService = &audioService;
    _bankLoader = &bankLoader;
}

void AudioServiceEditor::OnStart()
{
    // The name is copied from the label here, so a label changed later still loads the same bank.
    for (const auto& button : _bankButtons)
        _clicks.push_back(
            button->AddListener([this, name = button->buttonLabel->Content] { LoadBank_Click(name); }));
    _clicks.push_back(_playButton->AddListener([this] { Play(); }));
    FillDropdown();
}

void AudioServiceEditor::FillDropdown()
{
    std::vector<std::string> names;
    for (const auto& [id, bank] : _audioService->Banks())
        for (const Audio::AudioEvent& event : bank.Events)
            names.push_back(event.Id);
    _dropdownEvents->SetChoices(std::move(names));
}

void AudioServiceEditor::LoadBank_Click(std::string bankName)
{
    Start(LoadBankAsync(std::move(bankName)));
}

// The name comes by value because the coroutine may still need it after the click handler has
// returned.
Engine::Task<> AudioServiceEditor::LoadBankAsync(std::string bankName)
{
    co_await Game::AddBankAsync(*_bankLoader, *_audioService, std::move(bankName));
    FillDropdown();
}

void AudioServiceEditor::Play()
{
    // A negative choice such as -1 turns into a huge number here, so one comparison rejects it as
    // well as an empty list.
    const auto chosen = static_cast<std::size_t>(_dropdownEvents->Chosen);
    if (chosen < _dropdownEvents->Choices.size())
        _audioService->PlayEvent(Audio::EventId(_dropdownEvents->Choices[chosen]));
}

AudioTestScene::AudioTestScene(Engine::Scope& app)
    : _app(app)
    , _page(app.Get<Engine::Stage>().Instantiate(
          app.Get<Engine::Assets>().Get<Engine::Template>("developer/AudioTest"),
          app.Get<Engine::Stage>().Root()))
    , _left(_page.GetInTree<AudioServiceEditor>()._closeButton->AddListener(
          [this] { _tasks.Start(_app.Get<Shared::SceneLoader>().LoadWorldAsync(nullptr)); }))
{
}

void AudioTestScene::Start()
{
    _tasks.Start(_app.Get<Shared::LoadingScreen>().FadeOutAsync(0.2f));
}

} // namespace Vorsk::Developer
