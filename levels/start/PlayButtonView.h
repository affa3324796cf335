#pragma once

#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/motion/Clip.h"
#include "levels/start/MultiplierView.h"
#include "ui/controls/ButtonView.h"
#include "ui/lookups/UISpriteLookup.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

struct UIFontMaterialLookup;

// The way into the next level, dressed for it. The home screen and the play popup have one each; what its
// main label says is theirs.
class PlayButtonView : public ButtonView
{
public:
    Engine::Ref<Engine::Image> buttonBase;
    Engine::Ref<Engine::Image> buttonTop;
    Engine::Ref<Engine::LocalizedText> mainText;
    Engine::Ref<Engine::LocalizedText> secondaryText;
    Engine::Ref<Engine::Rect> multiPlacement;
    Engine::Ref<Engine::ClipPlayer> animator;
    Engine::Asset<Engine::Clip> inClip;
    Engine::Asset<Engine::Clip> outClip;
    Engine::Asset<Engine::Clip> bounceBurstClip;
    Engine::Ref<Engine::Object> loadingSpinner;
    Engine::Ref<Engine::Object> labelContainer;
    Engine::Ref<MultiplierView> multiplierView;

    void SetupDifficulty(Switcher::LevelDifficulty difficulty, const Switcher::LevelConfigData& config);
    // Stage -1 stands for the whole show.
    void SetEndOfContentStyle(const Switcher::LevelConfigData& config, Switcher::LevelDifficulty difficulty,
                              bool homeScreen, std::int32_t eocLvl);

    void SetupMultiplier(int multi, std::optional<Engine::DateTime> endTime)
    {
        multiplierView->SetupMultiplier(_look, multi, endTime);
    }
    void IncreaseMultiplier(int multi, std::optional<Engine::DateTime> endTime)
    {
        multiplierView->IncreaseMultiplier(_look, multi, endTime);
    }
    void DecreaseMultiplier() { multiplierView->DecreaseMultiplier(); }
    // Where multipliers fly to.
    Engine::Rect& MultiParent() const { return *multiPlacement; }

    void ActiveLoadingSpinner() { ShowSpinner(true); }
    void ActiveLabelContainer() { ShowSpinner(false); }

    Engine::Task<> Show(bool animate);
    Engine::Task<> Hide(bool animate);
    void PlayBounceAnimation() { animator->Play(bounceBurstClip); }

    void Construct(Core::VorskHaptics& haptics, const UISpriteLookup& sprites,
                   const UIFontMaterialLookup& fontMaterials)
    {
        ButtonView::Construct(haptics);
        _sprites = &sprites;
        _fontMaterials = &fontMaterials;
    }

private:
    void ShowSpinner(bool isLoading);
    // No key, no second label.
    void SetLook(SpriteAsset base, const std::string& secondKey);
    void SetLookOf(Switcher::LevelDifficulty difficulty, SpriteAsset normalBase);
    void SetTop(SpriteAsset top, bool isOrange);

    const UISpriteLookup* _sprites = nullptr;
    const UIFontMaterialLookup* _fontMaterials = nullptr;
    LevelLook _look;
};
BOOST_DESCRIBE_STRUCT(PlayButtonView, (ButtonView),
                      (buttonBase, buttonTop, mainText, secondaryText, multiPlacement, animator, inClip,
                       outClip, bounceBurstClip, loadingSpinner, labelContainer, multiplierView))

} // namespace Vorsk::Shared
