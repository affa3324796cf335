/*
 * Holds the parts of one news row and two sets of assets for its special looks. A look has three
 * assets, for the backgrounds of time, body and avatar, and both swaps hand theirs to Dress. A row
 * starts in the look of its template, so the usual news needs no swap.
 */
#pragma once

#include "engine/base/DateTime.h"
#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "ui/controls/ButtonView.h"
#include "ui/views/StyledImages.h"

#include <boost/describe/class.hpp>

namespace Vorsk::World
{

// One piece of news, with the player whom it is about: home/NewsRow.
class AlertItemView : public Engine::Component
{
public:
    Engine::Ref<Engine::Image> timeBg;
    Engine::Ref<Engine::Image> bodyBg;
    Engine::Ref<Shared::GradientImage> avatarBg;
    Engine::Asset<Engine::Sprite> friendlyTimeBg;
    Engine::Asset<Engine::Sprite> friendlyBodyBg;
    Engine::Asset<Engine::Coloring> friendlyAvatarMat;
    // Of the show after the last level.
    Engine::Asset<Engine::Sprite> purpleTimeBg;
    Engine::Asset<Engine::Sprite> purpleBodyBg;
    Engine::Asset<Engine::Coloring> purpleAvatarMat;
    Engine::Ref<Shared::ButtonView> button;
    Engine::Ref<Engine::Text> timeText;
    Engine::Ref<Engine::Text> bodyText;
    Engine::Ref<Engine::Rect> avatarContainer;
    Engine::Ref<Engine::Image> avatarImg; // until there is an avatar
    Engine::Ref<Engine::Image> iconImg;

    // Set when the row is filled. The screen subtracts it from the present time to write the age
    // into timeText. It isn't among the described members below, since it comes from the alert.
    Engine::DateTime HappenedAt;

    // No method leads back to the look of the template.
    void SwapToFriendly() { Dress(friendlyTimeBg, friendlyBodyBg, friendlyAvatarMat); }
    void SwapToEndOfContent() { Dress(purpleTimeBg, purpleBodyBg, purpleAvatarMat); }

private:
    // Replaces all three together, so that no row mixes the parts of two looks.
    void Dress(const Engine::Asset<Engine::Sprite>& time, const Engine::Asset<Engine::Sprite>& body,
               const Engine::Asset<Engine::Coloring>& avatar)
    {
        timeBg->Picture = time;
        bodyBg->Picture = body;
        avatarBg->SetMaterial(avatar);
    }
};
BOOST_DESCRIBE_STRUCT(AlertItemView, (),
                      (timeBg, bodyBg, avatarBg, friendlyTimeBg, friendlyBodyBg, friendlyAvatarMat,
                       purpleTimeBg, purpleBodyBg, purpleAvatarMat, button, timeText, bodyText,
                       avatarContainer, avatarImg, iconImg))

} // namespace Vorsk::World
