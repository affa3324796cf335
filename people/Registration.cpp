#include "people/Registration.h"

#include "analytics/events/Meta.h"
#include "core/DateTimeProvider.h"
#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "engine/base/Container.h"
#include "engine/base/JsonFile.h"
#include "engine/base/Worker.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "online/IInboxManager.h"
#include "online/IRPCHandler.h"
#include "online/ISignInService.h"
#include "online/PlayerIdListStorages.h"
#include "people/AlertManager.h"
#include "people/BackToSocialManager.h"
#include "people/ExtraLifeManager.h"
#include "people/FriendManager.h"
#include "people/PetLureLog.h"
#include "people/PetNews.h"
#include "people/RandomProfileSettings.h"
#include "people/RevengeNews.h"
#include "people/SaveLureManager.h"
#include "people/SocialGiftManager.h"
#include "people/SupportCompensation.h"
#include "people/UserInteractionHistoryManager.h"
#include "people/UserProfileManager.h"
#include "people/UserProfileSaveInterceptor.h"
#include "people/UserStatsManager.h"

#include <memory>

namespace Vorsk::Shared
{

void InstallPeople(Engine::ContainerBuilder& builder, const std::filesystem::path& content)
{
    builder.Instance(std::make_unique<RandomProfileSettings>(
        Engine::ReadJsonFile<RandomProfileSettings>(content / "names.json")));
    builder.Single<UserProfileSaveInterceptor>();
    builder.Single<UserProfileManager::Parties>();
    builder.Single<UserProfileManager>().As<IUserProfileManager>();
    builder.Single<UserStatsManager::Parties>();
    builder.Single<UserStatsManager>();
    builder.Single<AlertManager>();
    builder.Single<FriendManager>().As<IFriendManager>();
    builder.Single<PetNewsSender>();
    builder.Single<PetLureLog>();
    builder.Single<SaveLureManager::Parties>();
    builder.Single<SaveLureManager>().AsSelf().As<IPetYard, Online::IAccountCache>();
    builder.Single<SocialGiftManager>();
    builder.Single<RevengeNews>();
    builder.Single<SupportCompensation>();
    builder.Single<ExtraLifeManager>().As<IExtraLifeManager>();
    builder.Single<BackToSocialManager>();
    builder.Single<UserInteractionHistoryManager>().As<IUserInteractionHistoryManager>();
    // They load their records, and listen, before anybody asks for them.
    builder.OnBuilt(
        [](Engine::Scope& scope)
        {
            scope.Get<SocialGiftManager>();
            scope.Get<RevengeNews>();
            scope.Get<SupportCompensation>();
            scope.Get<IExtraLifeManager>();
            scope.Get<IUserInteractionHistoryManager>();
        });
}

} // namespace Vorsk::Shared
