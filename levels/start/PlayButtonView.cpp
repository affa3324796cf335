#include "levels/start/PlayButtonView.h"

#include "engine/stage/Object.h"
#include "ui/controls/AnimatedView.h"
#include "ui/lookups/UIFontMaterialLookup.h"

namespace Vorsk::Shared
{

using Switcher::LevelDifficulty;

void PlayButtonView::SetLook(SpriteAsset base, const std::string& secondKey)
{
    buttonBase->Picture = std::move(base);
    secondaryText->Owner().SetActive(!secondKey.empty());
    if (!secondKey.empty())
        secondaryText->String.Key = secondKey;
}

void PlayButtonView::SetLookOf(LevelDifficulty difficulty, SpriteAsset normalBase)
{
    if (difficulty == LevelDifficulty::SuperHard)
        SetLook(_sprites->buttonBaseSuperHard, "PlayButton_Secondary_SuperHard");
    else if (difficulty == LevelDifficulty::Hard)
        SetLook(_sprites->buttonBaseHard, "PlayButton_Secondary_Hard");
    else
        SetLook(std::move(normalBase), "");
}

void PlayButtonView::SetTop(SpriteAsset top, bool isOrange)
{
    buttonTop->Picture = std::move(top);
    const Engine::TextStyle& material =
        _fontMaterials->uiFontMaterials.at(isOrange ? UIColorTypes::Orange : UIColorTypes::Green);
    for (const auto& label : {mainText, secondaryText})
        label->Owner().Get<Engine::Text>().Style.OutlineColor = material.OutlineColor;
}

void PlayButtonView::SetupDifficulty(LevelDifficulty difficulty, const Switcher::LevelConfigData& config)
{
    _look.Difficulty = difficulty;
    _look.IsPet = config.ZandorMode;
    SetTop(_sprites->buttonNormal, false);
    if (config.ZandorMode)
        SetLook(_sprites->buttonBasePet, config.PetModeType == Switcher::ZandorModeType::Lure
                                             ? "PlayButton_Secondary_LurePet"
                                             : "PlayButton_Secondary_SavePet");
    else
        SetLookOf(difficulty, _sprites->buttonBaseNormal);
}

void PlayButtonView::SetEndOfContentStyle(const Switcher::LevelConfigData& config, LevelDifficulty difficulty,
                                          bool homeScreen, std::int32_t eocLvl)
{
    mainText->String = {.Key = !homeScreen    ? "PlayButton_Play"
                               : eocLvl == -1 ? "PlayButton_BestInShow"
                                              : "PlayButton_Stage",
                        .Arguments = {std::to_string(eocLvl)}};
    _look.Difficulty = difficulty;
    _look.EndOfContent = true;
    SetTop(config.ZandorMode ? _sprites->buttonPet : _sprites->buttonNormal, config.ZandorMode);
    if (config.ZandorMode)
        SetLook(_sprites->buttonBasePet, "PlayButton_Secondary_LurePet");
    else
        SetLookOf(difficulty, _sprites->buttonBasePet);
}

void PlayButtonView::ShowSpinner(bool isLoading)
{
    loadingSpinner->SetActive(isLoading);
    labelContainer->SetActive(!isLoading);
}

Engine::Task<> PlayButtonView::Show(bool animate)
{
    return ComeIn(Owner(), animator, inClip, animate);
}

Engine::Task<> PlayButtonView::Hide(bool animate)
{
    return Run(GoOut(Owner(), animator, outClip, animate));
}

} // namespace Vorsk::Shared
