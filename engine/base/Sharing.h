#pragma once

#include <string>
#include <vector>

namespace Engine
{

class IApplication;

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

// For devices that have none: begins a letter.
class LetterShareSheet final : public IShareSheet
{
public:
    explicit LetterShareSheet(IApplication& application)
        : _application(application)
    {
    }

    bool Share(const SharedText& text) override;

private:
    IApplication& _application;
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
