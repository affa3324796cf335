#pragma once

namespace Vorsk::Shared
{

// The way from the game to the people who help its players.
class ISupportService
{
public:
    virtual ~ISupportService() = default;

    virtual void Open() = 0;
    // Somebody has answered the player.
    virtual bool HasUnreadMessages() const = 0;
};

// For a game without a support desk.
class NoOpSupportService final : public ISupportService
{
public:
    void Open() override {}
    bool HasUnreadMessages() const override { return false; }
};

} // namespace Vorsk::Shared
