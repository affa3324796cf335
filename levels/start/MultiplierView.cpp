#include "levels/start/MultiplierView.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Object.h"
#include "ui/lookups/UISpriteLookup.h"

#include <chrono>

namespace Vorsk::Shared
{

namespace
{

constexpr std::size_t petLook = 3;

SpriteAsset FindBadge(const UISpriteLookup& sprites, const LevelLook& look, int multi)
{
    const std::size_t index =
        look.IsPet || (look.EndOfContent && look.Difficulty == Switcher::LevelDifficulty::Normal)
            ? petLook
            : static_cast<std::size_t>(look.Difficulty);
    switch (multi)
    {
    case 2:
        return sprites.multi2X[index];
    case 3:
        return sprites.multi3X[index];
    case 4:
        return sprites.multi4X[index];
    default:
        return nullptr;
    }
}

} // namespace

void MultiplierView::SetupMultiplier(const LevelLook& look, int multi,
                                     std::optional<Engine::DateTime> endTime)
{
    _change.End();
    if (!multiplierImage)
        return;
    PutBadgeBack();
    ShowBadge(look, multi, endTime);
}

// Each clip begins with it in its place, from which an earlier one has dropped.
void MultiplierView::PutBadgeBack()
{
    anim->Stop();
    for (const auto& [name, clip] : anim->Clips)
        Engine::ClipPose(clip, anim->Owner()).Show(0);
}

void MultiplierView::ShowBadge(const LevelLook& look, int multi, std::optional<Engine::DateTime> endTime)
{
    multiplierImage->Owner().SetActive(multi > 1);
    multiplierImage->Picture = FindBadge(*_sprites, look, multi);
    labelDuration->SetActive(endTime.has_value());
    if (endTime)
        countdownText->SetExpireDateTime(*endTime);
}

void MultiplierView::IncreaseMultiplier(const LevelLook& look, int multi,
                                        std::optional<Engine::DateTime> endTime)
{
    _change.End();
    PutBadgeBack();
    _change.Start(IncreaseAsync(look, multi, endTime));
}

Engine::Task<> MultiplierView::IncreaseAsync(LevelLook look, int multi,
                                             std::optional<Engine::DateTime> endTime)
{
    anim->Play("Multiplier_Increases");
    co_await Clock().DelayAsync(std::chrono::milliseconds(225));
    ShowBadge(look, multi, endTime);
}

void MultiplierView::DecreaseMultiplier()
{
    _haptics->LightVibration();
    _audioService->PlayEvent(Audio::AudioEvents::RewardMultiplierLoose);
    labelDuration->SetActive(false);
    _change.End();
    _change.Start(DropAsync());
}

// Where nobody sees it, its clip doesn't play.
Engine::Task<> MultiplierView::DropAsync()
{
    co_await anim->PlayAndWaitAsync("Multiplier_Drops");
    multiplierImage->Owner().SetActive(false);
}

} // namespace Vorsk::Shared
