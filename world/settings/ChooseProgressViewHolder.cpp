/*
 * Turns a profile summary into the texts, avatar and pet figure of one card. It can run again on
 * the same card, since the texts are overwritten and the old figures destroyed before new ones are
 * made.
 */
#include "world/settings/ChooseProgressViewHolder.h"

#include "core/DateTimeProvider.h"
#include "engine/stage/Rect.h"
#include "online/SignInRecords.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/AvatarFactory.h"
#include "people/pets/PetFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/screen/ExtensionMethods.h"

#include <string>

namespace Vorsk::World
{

void ChooseProgressViewHolder::PopulateSummary(const Shared::Online::ProfileSummary& summary)
{
    playerName->Content = Shared::NameOf({.name = summary.name});
    // A summary without a pet gets a default-made one, so the name and the figure below need no
    // branch for it.
    const Shared::Online::PlayerPet pet = summary.pet.value_or(Shared::Online::PlayerPet());
    petName->Content = pet.name ? _texts->GetMetaString("ChooseProgress_Pet", {*pet.name}) : "";
    levelProgress->Content = std::to_string(summary.level);
    coins->Content = Shared::WithThousandsApart(summary.coins);
    const auto seen = Engine::DateTime::FromUnixMilliseconds(summary.lastSeen);
    for (const auto& text : lastSeen)
        text->Content = Shared::ToAgoString(_dates->UtcNow() - seen);

    avatar->DestroyChildren();
    _avatarFactory->GetAvatarViewUI(summary.avatar, *avatar);
    petContainer->DestroyChildren();
    if (Engine::Object* figure = _petFactory->GetUIPet(pet, *petContainer))
        figure->Get<Engine::Rect>().Stretch();
}

} // namespace Vorsk::World
