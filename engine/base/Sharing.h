#pragma once

#include <string>
#include <vector>

namespace Engine
{

struct SharedText
{
    std::string Title{};
    std::string Subject{};
    std::string Text{};

    bool operator==(const SharedText&) const = default;
};

// The device's own sheet, on which the player chooses whom to send something.
class IShareSheet
{
public:
    virtual ~IShareSheet() = default;

    // False when the device has none.
    virtual bool Share(const SharedText& text) = 0;
};

class NoShareSheet final : public IShareSheet
{
public:
    bool Share(const SharedText&) override { return false; }
};

// For tests.
class ScriptedShareSheet final : public IShareSheet
{
public:
    std::vector<SharedText> Shared;
    bool IsThere = true;

    bool Share(const SharedText& text) override
    {
        if (IsThere)
            Shared.push_back(text);
        return IsThere;
    }
};

} // namespace Engine
