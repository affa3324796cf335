#include "core/storage/RecordOwner.h"

#include "core/KeyValueStore.h"
#include "core/storage/Backend.h"
#include "core/storage/LostAccount.h"
#include "engine/base/ParseNumber.h"

namespace Vorsk::Shared
{

RecordOwner::RecordOwner(Core::IKeyValueStore& preferences, const Online::ICurrentUser& user,
                         const std::string& key)
    : _preferences(preferences)
    , _user(user)
    , _key(key + "-user")
    , _owner(Engine::ParseNumber<std::int64_t>(_preferences.GetString(_key, "")).value_or(0))
{
}

void RecordOwner::Claim()
{
    const std::int64_t user = _user.UserId();
    if (user != 0 && user != _owner && !IsAnother())
        Set(user);
}

bool RecordOwner::IsAnother() const
{
    const std::int64_t user = _user.UserId();
    return _owner != 0 && user != 0 && _owner != user &&
           _preferences.GetString(KeyOfAccountAfter(_owner), "") != std::to_string(user);
}

void RecordOwner::Forget()
{
    if (_owner != 0)
        Set(0);
}

void RecordOwner::Set(std::int64_t user)
{
    _owner = user;
    _preferences.SetString(_key, std::to_string(user));
}

} // namespace Vorsk::Shared
