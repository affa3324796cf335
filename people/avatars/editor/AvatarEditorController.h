#pragma once

#include "analytics/TutorialFunnelManager.h"
#include "analytics/events/Meta.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "levels/FeatureUnlockManager.h"
#include "online/PlayerRecords.h"
#include "people/RandomProfileSettings.h"
#include "people/avatars/AvatarFactory.h"
#include "people/avatars/editor/AvatarEditorView.h"
#include "ui/screen/LazyPrefab.h"

#include <optional>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

struct AvatarEditorResult
{
    bool CreatedOrUpdated = true; // the player has saved
    std::string Name;
    Online::PlayerAvatar PlayerAvatar;
};

// Lets the player make their avatar and choose their name. It stores nothing: that is up to who asks.
class AvatarEditorController
{
public:
    AvatarEditorController(AvatarFactory& avatarFactory, LazyPrefabLoader& lazyPrefabLoader,
                           Audio::IAudioService& audioService, Core::VorskHaptics& haptics,
                           TutorialFunnelManager& tutorialFunnelManager,
                           IFeatureUnlockManager& featureUnlockManager, Dorvik::Events::Meta& metaTracking,
                           const RandomProfileSettings& names);

    // Without an avatar a new one begins with a random look and name, and can't be closed unsaved.
    Engine::Task<AvatarEditorResult> CreateOrUpdateAvatarAsync(std::optional<std::string> name,
                                                               std::optional<Online::PlayerAvatar> avatar);

    // Of the last run, or of the one that is open.
    const AvatarEditorResult& CurrentResult() const { return _currentResult; }

    static Online::PlayerAvatar GetRandomAvatar();

private:
    std::vector<Engine::Connection> Listen(AvatarEditorView& view, AvatarView& avatar,
                                           Engine::Completion<>& completed);
    void OnPageChanged(int page);
    void OnSave(AvatarEditorView& view);
    void Click();
    const std::string& PickName() const;

    AvatarFactory& _avatarFactory;
    LazyPrefabLoader& _lazyPrefabLoader;
    Audio::IAudioService& _audioService;
    Core::VorskHaptics& _haptics;
    TutorialFunnelManager& _tutorialFunnelManager;
    IFeatureUnlockManager& _featureUnlockManager;
    Dorvik::Events::Meta& _metaTracking;
    const RandomProfileSettings& _names;
    bool _firstOnboardingChoiceDone = false;
    bool _nameChanged = false;
    bool _isCreating = false;
    bool _nameIsUpdatedFromRandom = false;
    AvatarEditorResult _currentResult;
};

} // namespace Vorsk::Shared
