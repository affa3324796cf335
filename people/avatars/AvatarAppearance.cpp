#include "people/avatars/AvatarAppearance.h"

#include "core/Debug.h"
#include "core/Random.h"

namespace Vorsk::Shared
{

void AvatarAppearance::OnStart()
{
    if (usePreset || useRandom)
        SetAvatarAppearance();
}

void AvatarAppearance::SetAvatarAppearance()
{
    if (!avatarView)
        return Debug::LogError("Avatar view is null!");
    if (!usePreset && useRandom)
        DrawLots();
    if (usePreset || useRandom)
    {
        avatarView->SetSkinColor(skinColor);
        avatarView->SetHead(head);
        avatarView->SetIris(iris);
        avatarView->SetHair(hair);
        avatarView->SetHairColor(hairColor);
        avatarView->SetEyebrow(eyebrow);
    }
    if (usePreset)
    {
        avatarView->SetGlasses(glasses);
        avatarView->SetFacialHair(facialHair);
        avatarView->SetHeadGear(headGear);
    }
    avatarView->ApplySkins();
}

void AvatarAppearance::DrawLots()
{
    Core::MersenneTwisterRandom random(Core::UnpredictableSeed());
    const auto oneTo = [&](int last) { return 1 + Core::PickIndex(random, last); };
    skinColor = oneTo(9);
    head = oneTo(2);
    iris = oneTo(7);
    hair = oneTo(29);
    hairColor = oneTo(8);
    eyebrow = oneTo(7);
}

} // namespace Vorsk::Shared
