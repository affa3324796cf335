#pragma once

#include "economy/store/ProductCatalogue.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Preferences.h"
#include "engine/base/Record.h"
#include "engine/base/Store.h"

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace Vorsk::Shared
{

// What the device has written. A kill takes the rest away.
struct DevicePreferences final : Engine::MemoryPreferences
{
    // Writing takes a moment, in which anything may happen.
    Engine::Task<bool> SaveAtOnceAsync() override
    {
        co_await Clock->NextFrame();
        co_return Write();
    }
    bool Write()
    {
        if (!IsFull && std::exchange(_isChanged, false))
            _written = _entries;
        return !IsFull;
    }
    void Kill() { _entries = _written; }

    // All numbers whose keys begin so, by the rest of their keys.
    std::map<std::string, std::int32_t> NumbersUnder(const std::string& start) const
    {
        std::map<std::string, std::int32_t> numbers;
        for (auto entry = _entries.lower_bound(start);
             entry != _entries.end() && entry->first.starts_with(start); ++entry)
            numbers.emplace(entry->first.substr(start.size()), std::get<std::int32_t>(entry->second));
        return numbers;
    }

    bool IsFull = false;
    Engine::FrameClock* Clock = nullptr;

private:
    void OnChanged() override { _isChanged = true; }

    Entries _written;
    bool _isChanged = false;
};

// All that the store sells for money, at its price.
inline std::vector<Engine::StoreProduct> StoreProducts(const std::string& storePackageId)
{
    std::vector<Engine::StoreProduct> products;
    for (const auto& [price, name] : Engine::NamedValues<OvrinProductPrice>)
        if (price != OvrinProductPrice::Free)
            products.push_back({.Id = ToExternalProductId(price, storePackageId),
                                .Price = static_cast<double>(price),
                                .CurrencyCode = "EUR"});
    return products;
}

} // namespace Vorsk::Shared
