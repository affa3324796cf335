#pragma once

#include "core/DateTimeProvider.h"
#include "engine/base/DateTime.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Localization.h"
#include "ui/lookups/LocalizationUtil.h"

#include <boost/describe/class.hpp>

#include <string>

namespace Vorsk::Shared
{

// A span in days (d), hours (h), minutes (m) and seconds (s), each with as many digits as it has letters.
// What follows a backslash or stands in single quotes is written as it is: "hh\hmm\m" gives "03h25m".
std::string FormatTimeSpan(Engine::DateTime::Duration span, const std::string& format);

// Counts down to a moment, then shows a text: kit/Countdown.
class CountdownText : public Engine::Component
{
public:
    Engine::LocalizedString stringReference; // when the time is up
    Engine::Ref<Engine::Text> text;

    Engine::Event<> TimeIsUp;

    // Setting either starts it.
    Engine::DateTime ExpireDateTime() const { return _expireDateTime; }
    void SetExpireDateTime(Engine::DateTime time);
    Engine::DateTime::Duration ExpireTimeSpan() const { return _expireDateTime - _dates->UtcNow(); }
    void SetExpireTimeSpan(Engine::DateTime::Duration span);
    // Stops it.
    void SetText(const std::string& overrideText);

    void Construct(const Core::IDateTimeProvider& dates, const LocalizationUtil& texts,
                   const Engine::Localization& words)
    {
        _dates = &dates;
        _texts = &texts;
        _words = &words;
    }
    void OnStart() override;
    void OnFixedUpdate() override;

private:
    const Core::IDateTimeProvider* _dates = nullptr;
    const LocalizationUtil* _texts = nullptr;
    const Engine::Localization* _words = nullptr;
    std::string _hourFormat = "mm\\mss\\s";
    std::string _dayFormat = "hh\\hmm\\m";
    std::string _weekFormat = "d'd 'h'h'";
    bool _isCountingDown = false;
    Engine::DateTime _expireDateTime = Engine::DateTime::FromUnixMilliseconds(0);
    std::int64_t _shownSeconds = -1;
};
BOOST_DESCRIBE_STRUCT(CountdownText, (), (stringReference, text))

} // namespace Vorsk::Shared
