#pragma once

namespace Engine
{
class ContainerBuilder;
}

// The table of everything that the game keeps, a part for each subsystem.
namespace Vorsk::Shared
{

void InstallOnlineRecords(Engine::ContainerBuilder& builder);
void InstallEconomyRecords(Engine::ContainerBuilder& builder);
void InstallPeopleRecords(Engine::ContainerBuilder& builder);
void InstallEventRecords(Engine::ContainerBuilder& builder);

} // namespace Vorsk::Shared
