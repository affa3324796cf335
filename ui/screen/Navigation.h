#pragma once

// What the pieces of the interface ask of the scene around them.
namespace Vorsk::Shared
{

// The pages that a scene has beside each other.
class INavigation
{
public:
    virtual ~INavigation() = default;

    virtual bool CanNavigate() const = 0;
    virtual void NativeNavigate(int navigateTo) = 0;
};

// Of a scene with a single page.
class EmptyNavigationController final : public INavigation
{
public:
    bool CanNavigate() const override { return false; }
    void NativeNavigate(int) override {}
};

class IShopController
{
public:
    virtual ~IShopController() = default;

    virtual void Start(bool usePopup, bool closeOnSuccess) = 0;
};

} // namespace Vorsk::Shared
