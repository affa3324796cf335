/*
 * Times two costs of a tree of objects: copying a branch of it and stepping a large one. Grow
 * makes the same shape for both, and its Mover gives each leaf work in an update as well as fields
 * that a copy has to carry over.
 */
#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"

#include <benchmark/benchmark.h>

namespace Engine
{

namespace
{

class Mover : public Component
{
public:
    Ref<Object> Target;
    std::string Word = "a word that is too long for its place";

    void OnUpdate() override { Owner().LocalPosition.x += 0.1f; }
};
// Boost.Describe lists just the fields named here. Code that goes through the description can't
// see a field that is left out.
BOOST_DESCRIBE_STRUCT(Mover, (), (Target, Word))

// A root with the given number of objects below it, ten in each branch.
void Grow(Object& root, int count)
{
    Object* branch = &root;
    for (int index = 0; index < count; ++index)
    {
        // Branches come on top of the count: 100 makes 10 branches and 100 leaves, 110 objects.
        if (index % 10 == 0)
            branch = &root.AddChild("Branch");
        Object& object = branch->AddChild("Leaf");
        object.Add<Rect>();
        object.Add<Mover>().Target = *branch;
    }
}

} // namespace

// To stay under 0.5 ms.
static void InstantiateHundredObjects(benchmark::State& state)
{
    Stage stage;
    Object source;
    Grow(source, 100);
    for (auto _ : state)
    {
        Object& copy = stage.Instantiate(source, stage.Root());
        // With the clock stopped, the copy is removed again, so just Instantiate is timed and
        // copies don't pile up below the root.
        state.PauseTiming();
        copy.Destroy();
        stage.Step({});
        state.ResumeTiming();
    }
}
BENCHMARK(InstantiateHundredObjects)->Unit(benchmark::kMicrosecond);

static void StepThousandObjects(benchmark::State& state)
{
    Stage stage;
    Grow(stage.Root(), 1000);
    for (auto _ : state)
        stage.Step(std::chrono::milliseconds(16));
}
BENCHMARK(StepThousandObjects)->Unit(benchmark::kMicrosecond);

} // namespace Engine
