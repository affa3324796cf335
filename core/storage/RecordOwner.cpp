#include "core/storage/RecordOwner.h"

#include "core/KeyValueStore.h"
#include "core/storage/Backend.h"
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
    if (_owner == 0 && _user.UserId() != 0)
        Set(_user.UserId());
}

bool RecordOwner::IsAnother() const
{
    const std::int64_t user = _user.UserId();
    return _owner != 0 && user != 0 && _owner != user;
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
