/*
 * Fills two gallery pages with avatars made from random parts. The first page builds its own scope
 * of services, shows one avatar and lets five buttons step through its animations, replace it or
 * open the editor; whatever the editor gives back is put on the same view. The second page lays
 * out a grid of avatars around its own middle and starts an idle animation on each.
 */
#include "ui/gallery/AvatarPages.h"

#include "engine/stage/ComponentType.h"
#include "engine/stage/Stage.h"
#include "levels/EverythingUnlocked.h"
#include "people/avatars/editor/AvatarEditorController.h"
#include "people/avatars/editor/Registration.h"
#include "ui/gallery/GalleryPlayer.h"

#include <algorithm>

namespace Vorsk::Shared
{

void AddAvatarPages(Engine::ComponentRegistry& components)
{
    components.Add<AvatarsPage>();
    components.Add<PeoplePage>();
}

Online::PlayerAvatar MakeAnyAvatar(Core::RandomSource& random)
{
    // Both ends are included: between(1, 8) picks from 8 - 1 + 1 = 8 numbers and adds 1 to the
    // index.
    const auto between = [&](int first, int last)
    { return first + Core::PickIndex(random, last - first + 1); };
    Online::PlayerAvatar avatar;
    avatar.headId = between(1, 8);
    avatar.skinToneId = between(1, 9);
    avatar.hairId = between(0, 29);
    avatar.hairColorId = between(1, 8);
    avatar.eyeColorId = between(1, 7);
    avatar.eyeBrowId = between(1, 8);
    // Negative picks become 0, which makes 0 more frequent: of the 32 numbers from -20 to 11, 21
    // end as 0. For facial hair it is 9 of 13.
    avatar.accessoryId = std::max(0, between(-20, 11));
    avatar.facialHairId = std::max(0, between(-8, 4));
    avatar.facialHairColorId = avatar.hairColorId;
    return avatar;
}

void AvatarsPage::OnCreate()
{
    // The editor is later taken from this scope, so it is built here, before a button can ask for
    // it.
    _player.emplace(
        [](Engine::ContainerBuilder& builder)
        {
            InstallGalleryPlayer(builder);
            builder.Single<EverythingUnlocked>().As<IFeatureUnlockManager>();
            InstallAvatarEditor(builder);
        },
        _services);
    Owner().SetServices(*_player);
    _avatar = _avatars->CreateAvatarViewUI(*Place);
    Dress(MakeAnyAvatar(*_random));
    _touches = {Before->AddListener([this] { Show(_expression - 1); }),
                After->AddListener([this] { Show(_expression + 1); }),
                Another->AddListener([this] { Dress(MakeAnyAvatar(*_random)); }),
                Edit->AddListener([this] { Start(OpenEditorAsync(false)); }),
                Create->AddListener([this] { Start(OpenEditorAsync(true)); })};
    Show(0);
}

void AvatarsPage::Dress(const Online::PlayerAvatar& avatar)
{
    // Kept because the editor starts from this record when the avatar is edited.
    _record = avatar;
    _avatars->UpdateAvatarView(avatar, *_avatar);
}

Engine::Task<> AvatarsPage::OpenEditorAsync(bool isNew)
{
    // Without a record the editor makes a new avatar. Unless the result says that something was
    // created or updated, the present avatar stays.
    const auto result = co_await _player->Get<AvatarEditorController>().CreateOrUpdateAvatarAsync(
        "Mila", isNew ? std::nullopt : std::optional(_record));
    if (result.CreatedOrUpdated)
        Dress(result.PlayerAvatar);
}

void AvatarsPage::Show(int expression)
{
    const int count = static_cast<int>(_avatar->Animations.size());
    // Adding count first lets a step below zero wrap round: with 5 animations, -1 becomes 4 and 5
    // becomes 0. There must be at least one animation.
    _expression = (expression + count) % count;
    const auto animation = static_cast<AvatarViewAnimation>(_expression);
    Expression->Content = Engine::EnumName(animation);
    Start(_avatar->PlayAnimationAsync(animation, true, false));
}

void PeoplePage::OnCreate()
{
    for (int row = 0; row < Rows; ++row)
        for (int column = 0; column < Columns; ++column)
        {
            Engine::Object& place = Stage().Instantiate(Person, Owner());
            // Offsets are counted from the middle of the grid. With 10 columns 98 apart, the first
            // moves by -4.5 * 98 = -441 and the last by 441. Rows run downwards, so the first one
            // moves up.
            place.LocalPosition.x +=
                Distance.x * (static_cast<float>(column) - static_cast<float>(Columns - 1) / 2);
            place.LocalPosition.y -=
                Distance.y * (static_cast<float>(row) - static_cast<float>(Rows - 1) / 2);
            AvatarView& avatar = _avatars->GetAvatarViewUI(MakeAnyAvatar(*_random), place);
            Start(avatar.PlayAnimationAsync(AvatarViewAnimation::Idle1, true, false, true));
        }
}

} // namespace Vorsk::Shared
