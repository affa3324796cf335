#include "core/audio/AudioBank.h"

#include "core/Random.h"

namespace Vorsk::Audio
{

const AudioDefinition* AudioEvent::GetAudioDefinition(Core::RandomSource& random)
{
    if (AudioDefinitions.empty())
        return nullptr;
    if (Type == AudioEventType::Single || AudioDefinitions.size() == 1)
        return &AudioDefinitions.front();

    const int count = static_cast<int>(AudioDefinitions.size());
    int index = Core::PickIndex(random, count);
    if (Type == AudioEventType::RandomNoRepeatLastPlayed)
    {
        if (index == _lastPlayedDefinition)
            index = (index + 1) % count;
        _lastPlayedDefinition = index;
    }
    return &AudioDefinitions[static_cast<std::size_t>(index)];
}

} // namespace Vorsk::Audio
