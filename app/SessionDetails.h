#pragma once

#include "analytics/SessionInfoTracker.h"
#include "app/DeviceTierSystem.h"
#include "engine/base/Record.h"
#include "engine/stage/interface/Localization.h"

#include <string>

namespace Vorsk::Shared
{

class SessionDetails final : public ISessionDetails
{
public:
    SessionDetails(const Engine::Localization& texts, const DeviceTierSystem& tiers)
        : _texts(texts)
        , _tiers(tiers)
    {
    }

    std::string Language() const override { return _texts.Locale(); }
    std::string DeviceTier() const override { return std::string(Engine::EnumName(_tiers.Tier)); }

private:
    const Engine::Localization& _texts;
    const DeviceTierSystem& _tiers;
};

} // namespace Vorsk::Shared
