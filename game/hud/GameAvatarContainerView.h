#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Image.h"
#include "online/PlayerRecords.h"
#include "people/avatars/AvatarView.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{
class AvatarFactory;
class IFeatureUnlockManager;
struct UISpriteLookup;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

// How a figure stands in its window: its margins, and how far it is moved up.
struct AvatarOffsets
{
    int Left = 0;
    int Right = 0;
    int Up = 0;

    bool operator==(const AvatarOffsets&) const = default;
};

// The window over the board from which somebody watches the game: the player, who is to be helped or robbed,
// or an opponent.
class GameAvatarContainerView : public Engine::Component
{
public:
    Engine::Ref<Engine::Image> avatarIcon; // for a player without a figure; figures stand beside it

    // Without a profile the pointers are null. Offsets of 0 are the usual ones.
    void SetupAvatarContainer(const Shared::Online::UserProfile* topAvatar, bool saveLure,
                              const Shared::Online::UserProfile* self, AvatarOffsets defaultOffsets = {});

    // Nothing without a figure.
    void SetAvatarAnimation(Shared::AvatarViewAnimation anim, bool loop, bool returnToPrevious);
    void SetAvatarAnimationWithChance(Shared::AvatarViewAnimation anim, bool loop, bool returnToPrevious,
                                      float chance);
    void SetAvatarAnimationWithChance(std::vector<Shared::AvatarViewAnimation> anims, bool loop,
                                      bool returnToPrevious, std::vector<float> chances);
    Shared::AvatarView* GetSpawnedView() const { return _avatarView.Get(); }

    void Construct(const Shared::IFeatureUnlockManager& featureUnlockManager,
                   Shared::AvatarFactory& avatarFactory, const Shared::UISpriteLookup& spriteLookup)
    {
        _featureUnlockManager = &featureUnlockManager;
        _avatarFactory = &avatarFactory;
        _spriteLookup = &spriteLookup;
    }

private:
    const Shared::IFeatureUnlockManager* _featureUnlockManager = nullptr;
    Shared::AvatarFactory* _avatarFactory = nullptr;
    const Shared::UISpriteLookup* _spriteLookup = nullptr;
    Engine::Ref<Shared::AvatarView> _avatarView;
};
BOOST_DESCRIBE_STRUCT(GameAvatarContainerView, (), (avatarIcon))

} // namespace Vorsk::Game
