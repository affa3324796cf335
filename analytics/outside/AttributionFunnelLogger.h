#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Vorsk::Shared
{
class IAttributionSdk;

namespace Online
{
struct PlayerAvatar;
struct PlayerPet;
} // namespace Online
} // namespace Vorsk::Shared

namespace Vorsk::Analytics::Api
{

struct LevelEndParameters;
struct LevelStartParameters;

enum class EditorStep : std::int32_t
{
    Start = 0,
    Step1 = 1,
    Step2 = 2,
    End = 3
};

// A finer funnel for the attribution service than the one made of the journal's events.
// Nothing in the game uses this.
class AttributionFunnelLogger
{
public:
    explicit AttributionFunnelLogger(Shared::IAttributionSdk& sdk)
        : _sdk(sdk)
    {
    }

    void Login();
    void LevelStart(const LevelStartParameters& level);
    void LevelEnd(const LevelEndParameters& level);
    // The end is reported with what was made, and not without it.
    void PlayerPet(EditorStep step, const std::optional<Shared::Online::PlayerPet>& pet);
    void PlayerAvatar(EditorStep step, const std::optional<Shared::Online::PlayerAvatar>& avatar);
    void TutorialStep(std::int64_t stepId, const std::string& stepName, const std::string& value);
    void LivesChanged(std::int32_t newAmount, std::int32_t amount, const std::string& reason);
    void LogInputBlockClickCount(std::int32_t inputBlockClicked);
    void DeviceTier(const std::string& deviceTier);
    void MeasureLevelLoadingTime(float duration, std::int32_t level);
    void MeasureAppStartTime(float duration);
    void UserInteraction(const std::string& elementName, const std::string& interactionType);

private:
    Shared::IAttributionSdk& _sdk;
};

} // namespace Vorsk::Analytics::Api
