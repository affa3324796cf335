#pragma once

#include <cstdint>
#include <string>

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared
{

namespace Online
{
class ICurrentUser;
}

// Whose a record on this device is. It belongs to the player who is signed in when it is stored, or who signs
// in first after that, and nothing of it may reach the account of another.
class RecordOwner
{
public:
    // The mark lies beside the record, under its key.
    RecordOwner(Core::IKeyValueStore& preferences, const Online::ICurrentUser& user, const std::string& key);

    // A record that is nobody's yet becomes the present player's.
    void Claim();
    // When another player has signed in since.
    bool IsAnother() const;
    void Forget();
    std::int64_t Id() const { return _owner; }

private:
    void Set(std::int64_t user);

    Core::IKeyValueStore& _preferences;
    const Online::ICurrentUser& _user;
    std::string _key;
    std::int64_t _owner = 0; // 0 is nobody yet
};

} // namespace Vorsk::Shared
