/*
 * Checks that a screen is made from its template on first request, takes the position of its
 * placeholder among its siblings, and is handed out again on later requests. There are two ways to
 * load it: through a loader that searches the stage, or from the placeholder itself. Each keeps
 * its own instance.
 */
#include "ResultOf.h"
#include "engine/base/Container.h"
#include "engine/stage/ComponentType.h"
#include "ui/screen/LazyPrefab.h"

#include <gtest/gtest.h>

#include <memory>

namespace Vorsk::Shared
{

struct LazyScreen : Engine::Component
{
};
BOOST_DESCRIBE_STRUCT(LazyScreen, (), ())

TEST(LazyPrefabTest, MakesAScreenOnceInItsPlace)
{
    Engine::Assets assets;
    Engine::ComponentRegistry components;
    components.Add<LazyScreen>();
    auto source = std::make_shared<Engine::Template>(
        Engine::ParseData(R"({ "Name": "Screen", "Components": { "LazyScreen": {} } })", "screen.json"),
        "screen.json", components, assets);
    // Returns this template for any path, so the placeholder needs none.
    assets.SetLoader<Engine::Template>([source](const std::string&) { return source; }, nullptr);
    Engine::Stage stage;
    Engine::Scope services([&](Engine::ContainerBuilder& builder) { builder.Instance(assets); });
    stage.Root().SetServices(services);
    stage.Root().AddChild("Below");
    auto& place = stage.Root().AddChild("Place").Add<LazyPrefab>();
    place.Construct(assets);
    // The loader finds the placeholder by this name, which must match the requested type.
    place.component = "LazyScreen";
    stage.Root().AddChild("Above");

    LazyPrefabLoader loader(stage);
    const Engine::Ref<LazyScreen> screen = ResultOf(loader.LoadAsync<LazyScreen>());
    ASSERT_TRUE(screen);
    // Below has index 0 and Above comes after, so 1 is the placeholder's own position.
    EXPECT_EQ(screen->Owner().SiblingIndex(), 1);
    EXPECT_EQ(ResultOf(loader.LoadAsync<LazyScreen>()), screen);
    // No placeholder names this type, so the result is empty.
    EXPECT_FALSE(ResultOf(loader.LoadAsync<LazyPrefab>()));

    const LazyScreen* own = ResultOf(place.LoadAsync<LazyScreen>());
    EXPECT_FALSE(screen == own) << "the two ways know nothing of each other";
    EXPECT_EQ(ResultOf(place.LoadAsync<LazyScreen>()), own);
}

} // namespace Vorsk::Shared
