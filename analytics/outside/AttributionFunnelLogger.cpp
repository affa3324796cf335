/*
 * Sends the attribution SDK a detailed funnel: logins, levels, the editors for pet and avatar,
 * tutorial steps and some measurements. Each method makes one call to SendEvent at most, with a
 * fixed or composed name and a map of texts. Numbers pass through the local Text first, because
 * the map holds texts only, and nothing is remembered between calls.
 */
#include "analytics/outside/AttributionFunnelLogger.h"

#include "analytics/LevelParameters.h"
#include "analytics/outside/IAttributionSdk.h"
#include "engine/base/Json.h"
#include "online/PlayerRecords.h"

#include <array>

namespace Vorsk::Analytics::Api
{

namespace
{

using Values = Shared::IAttributionSdk::Values;

// Enumerations as their numbers, and a point in every fraction.
std::string Text(const auto& number)
{
    // Several parameter types are enumerations, which std::to_string would not take if they are
    // scoped.
    return Engine::ToJson(number);
}

// The part that the start and the end of a level have in common, so both describe the level under
// the same keys.
Values ValuesOf(const LevelParameters& level)
{
    return {{"level_id", level.Id},
            {"level_version", Text(level.Version)},
            {"level_number", Text(level.Level)},
            {"level_type", Text(level.Type)}};
}

// The step is the index into the suffixes, so their order must follow EditorStep: End is 3 and
// gives "pet_editor_end". The index isn't checked, so step must be one of the four values.
std::string NameOf(EditorStep step, const std::string& editor)
{
    constexpr std::array steps = {"_start", "_step_1", "_step_2", "_end"};
    return editor + steps[static_cast<std::size_t>(step)];
}

} // namespace

void AttributionFunnelLogger::Login()
{
    _sdk.SendEvent("af_login", {});
}

void AttributionFunnelLogger::LevelStart(const LevelStartParameters& level)
{
    Values values = ValuesOf(level);
    // Assigning by key would replace a value of the same name from ValuesOf, so new keys must
    // differ from those four.
    values["level_seed"] = Text(level.Seed);
    values["level_streak"] = Text(level.LevelStreak);
    values["pre_game_boosters"] = Text(level.PreGameBoostersUsed);
    _sdk.SendEvent("level_start", values);
}

void AttributionFunnelLogger::LevelEnd(const LevelEndParameters& level)
{
    // Starts from the same four values as LevelStart and adds how the level went.
    Values values = ValuesOf(level);
    values["level_end_reason"] = Text(level.Reason);
    values["moves_left"] = Text(level.MovesLeft);
    values["blockers_left"] = Text(level.BlockersLeft);
    values["level_duration"] = Text(level.Duration);
    values["level_progress"] = Text(level.Progress);
    values["continues"] = Text(level.Continues);
    _sdk.SendEvent("level_end", values);
}

void AttributionFunnelLogger::PlayerPet(EditorStep step, const std::optional<Shared::Online::PlayerPet>& pet)
{
    const std::string name = NameOf(step, "pet_editor");
    // A pet passed with an earlier step is ignored, since only the end has values. An end without
    // a pet sends nothing at all.
    if (step != EditorStep::End)
        _sdk.SendEvent(name, {});
    else if (pet)
        _sdk.SendEvent(name, {{"pet_type", Text(pet->type)},
                              {"pet_pattern", Text(pet->patternId)},
                              {"pet_color", Text(pet->colorId)}});
}

void AttributionFunnelLogger::PlayerAvatar(EditorStep step,
                                           const std::optional<Shared::Online::PlayerAvatar>& avatar)
{
    const std::string name = NameOf(step, "avatar_editor");
    // Follows the same rule as PlayerPet: the first three steps go out bare, and the end only with
    // an avatar.
    if (step != EditorStep::End)
        _sdk.SendEvent(name, {});
    else if (avatar)
        _sdk.SendEvent(name, {{"avatar_head", Text(avatar->headId)},
                              {"avatar_skin", Text(avatar->skinToneId)},
                              {"avatar_hair", Text(avatar->hairId)},
                              {"avatar_hair_color", Text(avatar->hairColorId)},
                              {"avatar_eye_color", Text(avatar->eyeColorId)},
                              {"avatar_facial_hair", Text(avatar->facialHairId)},
                              {"avatar_accessory", Text(avatar->accessoryId)}});
}

// The step's number becomes text, while its name and value are sent unchanged, even when empty.
void AttributionFunnelLogger::TutorialStep(std::int64_t stepId, const std::string& stepName,
                                           const std::string& value)
{
    _sdk.SendEvent("tutorial_step", {{"step_id", Text(stepId)}, {"step_name", stepName}, {"value", value}});
}

// The new amount comes first and the change second; both are 32-bit numbers, so a swap would
// compile.
void AttributionFunnelLogger::LivesChanged(std::int32_t newAmount, std::int32_t amount,
                                           const std::string& reason)
{
    _sdk.SendEvent("lives_changed",
                   {{"newAmount", Text(newAmount)}, {"amount", Text(amount)}, {"reason", reason}});
}

// Reports a count that the caller has kept; nothing is added up here.
void AttributionFunnelLogger::LogInputBlockClickCount(std::int32_t inputBlockClicked)
{
    _sdk.SendEvent("input_block_click_count", {{"count", Text(inputBlockClicked)}});
}

void AttributionFunnelLogger::DeviceTier(const std::string& deviceTier)
{
    _sdk.SendEvent("device_tier", {{"tier", deviceTier}});
}

// The level goes under level_number, the key that ValuesOf uses too. The duration is sent in
// whatever unit the caller measured.
void AttributionFunnelLogger::MeasureLevelLoadingTime(float duration, std::int32_t level)
{
    _sdk.SendEvent("level_loading_time", {{"duration", Text(duration)}, {"level_number", Text(level)}});
}

void AttributionFunnelLogger::MeasureAppStartTime(float duration)
{
    _sdk.SendEvent("app_start_time", {{"duration", Text(duration)}});
}

// Takes the element first and the type of interaction second, the reverse of their order in the
// map.
void AttributionFunnelLogger::UserInteraction(const std::string& elementName,
                                              const std::string& interactionType)
{
    _sdk.SendEvent("user_interaction",
                   {{"interaction_type", interactionType}, {"element_name", elementName}});
}

} // namespace Vorsk::Analytics::Api
