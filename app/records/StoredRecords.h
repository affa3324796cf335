#pragma once

namespace Engine
{
class ContainerBuilder;
}

// The table of everything that the game keeps, a part for each subsystem.
//
// A key never changes, nor does the name of a record's field: players would lose what is stored under it. The
// server is right about a record that names no rule of merging.
//
// Outside this table stand single settings, each beside the class that reads it, and the purchases that wait
// for their goods (OvrinIAPManager): they outlive every change of the player.
namespace Vorsk::Shared
{

void InstallOnlineRecords(Engine::ContainerBuilder& builder);
void InstallEconomyRecords(Engine::ContainerBuilder& builder);
void InstallPeopleRecords(Engine::ContainerBuilder& builder);
void InstallEventRecords(Engine::ContainerBuilder& builder);

} // namespace Vorsk::Shared
