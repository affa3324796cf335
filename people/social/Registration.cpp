/*
 * Registers the components of the social screens, so that the registry knows each by its type.
 * GroltToasterView.h only declares AvatarFactory, LocalizationUtil and its other services by name;
 * the includes here bring the full types for whatever Add makes of a component.
 */
#include "people/social/Registration.h"

#include "core/DateTimeProvider.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "engine/stage/ComponentType.h"
#include "people/IUserProfileManager.h"
#include "people/avatars/AvatarFactory.h"
#include "people/pets/PetFactory.h"
#include "people/social/GroltToasterView.h"
#include "people/social/SocialContactRequestView.h"
#include "people/social/SocialContactView.h"
#include "people/social/SocialScreenSlotView.h"
#include "people/social/SocialScreenView.h"
#include "people/social/SocialSearchView.h"
#include "people/social/ThankYouCardView.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/screen/FastForward.h"
#include "ui/screen/GlobalInputHandler.h"

namespace Vorsk::Shared
{

void AddSocial(Engine::ComponentRegistry& components)
{
    // The list is in order of name, which makes a missing entry easy to spot. Some of these, such
    // as FriendRequestItemView, have no include of their own name here and come with the other
    // social headers. A new component needs its own line.
    components.Add<FriendRequestItemView>();
    components.Add<GroltToasterView>();
    components.Add<SocialContactGiftView>();
    components.Add<SocialContactRequestView>();
    components.Add<SocialContactView>();
    components.Add<SocialGiftRewardOverlayView>();
    components.Add<SocialLivesPanelView>();
    components.Add<SocialScreenSlotView>();
    components.Add<SocialScreenView>();
    components.Add<SocialSearchView>();
    components.Add<SocialSlotWithButtonView>();
    components.Add<SocialUnlockStatusPopupView>();
    components.Add<ThankYouCardSocialSlotWithButtonView>();
    components.Add<ThankYouCardView>();
    components.Add<ThankYouPetContainerView>();
}

} // namespace Vorsk::Shared
