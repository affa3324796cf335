#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <algorithm>
#include <cstdint>
#include <string_view>
#include <vector>

namespace Vorsk::Shared::Online
{

// Who knows the player besides us.
enum class SignInSource : std::int32_t
{
    None = 0,
    Google = 1,
    Apple = 2,
    Meta = 3,
    Editor = 4 // for tests
};
BOOST_DESCRIBE_ENUM(SignInSource, None, Google, Apple, Meta, Editor)

struct SignInSourceNames
{
    std::string_view Provider; // for the backend
    std::string_view Text;     // for the player
};

// Empty names for no source.
constexpr SignInSourceNames NamesOf(SignInSource source)
{
    constexpr SignInSourceNames names[] = {
        {"", ""}, {"GOOGLE", "Google"}, {"APPLE", "Apple"}, {"META", "Facebook"}, {"DEBUG", "Editor"}};
    const auto index = static_cast<std::size_t>(source);
    return index < std::size(names) ? names[index] : names[0];
}

// The sources that the player's account is linked to.
struct SignInData
{
    std::vector<SignInSource> SignedInSources = {};
    bool HasSignedOut = false; // only on this device; the server still knows the link

    bool IsSignedIn() const { return !SignedInSources.empty(); }
    bool CanBeFoundAgain() const { return IsSignedIn() || HasSignedOut; }

    bool IsSourceSignedIn(SignInSource source) const
    {
        return std::ranges::find(SignedInSources, source) != SignedInSources.end();
    }

    // These answer whether something has changed.
    bool SignIn(SignInSource source)
    {
        if (source == SignInSource::None || IsSourceSignedIn(source))
            return false;
        SignedInSources.push_back(source);
        return true;
    }

    bool SignOut(SignInSource source)
    {
        const bool isOut = std::erase(SignedInSources, source) > 0;
        HasSignedOut |= isOut;
        return isOut;
    }
};
BOOST_DESCRIBE_STRUCT(SignInData, (), (SignedInSources, HasSignedOut))

} // namespace Vorsk::Shared::Online
