#pragma once

#include "engine/base/Container.h"
#include "engine/stage/DataReader.h"

#include <filesystem>
#include <memory>
#include <string>

namespace Engine
{

// Makes a file of content/ a service. It is read when somebody first asks for the record.
template <DescribedRecord Record>
void InstallRecord(ContainerBuilder& builder, const std::filesystem::path& content, const std::string& file)
{
    builder.Single<Record>(
        [content, file](Scope& services)
        { return std::make_unique<Record>(ReadRecordFile<Record>(content, file, services.Get<Assets>())); });
}

} // namespace Engine
