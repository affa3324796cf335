/*
 * Checks how described structs are compared, hashed and named, and how enumerations turn into
 * names and back. Boost.Describe supplies the members, so the types here are small records that
 * are described right after their definition. Equality goes by value and ignores the order of
 * lists and maps, and the hash has to agree with it.
 */
#include "engine/base/DateTime.h"
#include "engine/base/OrderedMap.h"

#include <gtest/gtest.h>

#include <cmath>
#include <memory>

namespace Shop::Online
{

struct Offer
{
    int id = 0;
};
// Has to stand in the namespace of the type, where the description is looked up. A new field must
// be added here too, as the description knows only what is listed.
BOOST_DESCRIBE_STRUCT(Offer, (), (id))

} // namespace Shop::Online

namespace
{

using Engine::OrderedMap;
using Engine::RecordHash;
using Engine::RecordsEqual;
using Shop::Online::Offer;

struct Player
{
    float rank = 0;
    std::string name{};
    std::optional<Offer> offer{};
    std::vector<Offer> offers{};
    OrderedMap<std::string, Offer> byName{};
    std::array<int, 2> place{};
};
// One member for each kind of value that has its own rule of comparison.
BOOST_DESCRIBE_STRUCT(Player, (), (rank, name, offer, offers, byName, place))

TEST(Record, ComparesByValue)
{
    // The order counts for the array but not for the vector or the map, and two NaN are equal,
    // unlike with the == of floats.
    struct
    {
        const char* Rule;
        Player Left, Right;
        bool Equal;
    } const cases[] = {
        {"fresh", {}, {}, true},
        {"not a number", {.rank = NAN}, {.rank = -NAN}, true},
        {"zeros", {.rank = 0.0f}, {.rank = -0.0f}, true},
        {"case of a text", {.name = "a"}, {.name = "A"}, false},
        {"absent", {.offer = Offer()}, {}, false},
        {"present", {.offer = Offer{1}}, {.offer = Offer{1}}, true},
        {"order of a list", {.offers = {{1}, {2}, {3}}}, {.offers = {{3}, {1}, {2}}}, true},
        {"elements of a list", {.offers = {{1}, {2}}}, {.offers = {{1}, {3}}}, false},
        {"length of a list", {.offers = {{1}, {1}}}, {.offers = {{1}}}, false},
        {"order of a map", {.byName = {{"a", {1}}, {"b", {2}}}}, {.byName = {{"b", {2}}, {"a", {1}}}}, true},
        {"entry of value 0", {.byName = {{"a", {0}}}}, {}, false},
        {"key of a map", {.byName = {{"a", {0}}}}, {.byName = {{"b", {0}}}}, false},
        {"order of places", {.place = {1, 2}}, {.place = {2, 1}}, false},
    };
    for (const auto& [rule, left, right, equal] : cases)
    {
        EXPECT_EQ(RecordsEqual(left, right), equal) << rule;
        // Both directions matter: a search for the left entries on the right alone would find an
        // empty left side equal to anything.
        EXPECT_EQ(RecordsEqual(right, left), equal) << rule;
        // Different records may share a hash in general. The values in this table are such that
        // they don't.
        EXPECT_EQ(RecordHash(left) == RecordHash(right), equal) << rule;
    }
}

TEST(Record, ListsIgnoreHowOftenAnElementRepeats)
{
    // Both have three elements and the same set {1, 2}. The next pair fails because the 2 is
    // missing on the right.
    EXPECT_TRUE(RecordsEqual(std::vector{1, 1, 2}, std::vector{1, 2, 2}));
    EXPECT_FALSE(RecordsEqual(std::vector{1, 1, 2}, std::vector{1, 1, 1}));
    // A vector of bool gives out proxies instead of references to its elements, so it needs a
    // check of its own.
    EXPECT_TRUE(RecordsEqual(std::vector{true, true, false}, std::vector{false, false, true}));
    EXPECT_EQ(RecordHash(std::vector{7, 7}), 0u);
}

TEST(Record, NamesTypesAsStorageKeysDo)
{
    EXPECT_EQ(Engine::TypeName<Offer>(), "Offer");
    EXPECT_EQ(Engine::FullTypeName<Offer>(), "Shop.Online.Offer");
    // The name of a .NET generic list: the 1 counts its type parameters, and the element type does
    // not appear.
    EXPECT_EQ(Engine::TypeName<std::vector<Offer>>(), "List`1");
}

// The values have gaps, so a name can't be found by using the value as an index.
enum class Pet
{
    Cat = 100,
    Dog = 200
};
BOOST_DESCRIBE_ENUM(Pet, Cat, Dog)

TEST(Record, EnumerationsHaveNames)
{
    EXPECT_EQ(Engine::EnumName(Pet::Dog), "Dog");
    EXPECT_EQ(Engine::EnumName(Pet(7)), "");
    EXPECT_EQ(Engine::EnumFromName<Pet>("Dog"), Pet::Dog);
    EXPECT_EQ(Engine::EnumFromName<Pet>("dog"), std::nullopt);
}

} // namespace
