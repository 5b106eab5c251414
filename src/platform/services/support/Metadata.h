#pragma once

#include <cstdint>
#include <string>

#include "engine/base/OrderedMap.h"

namespace Dravo::Modules::CustomerSupportModule {

/// Information about the player and their device for the support staff. The keys are the ids of fields in the help
/// desk.
using Metadata = Engine::OrderedMap<int64_t, std::string>;

/// Ids of the help desk's fields.
namespace MetadataConfig {
inline constexpr int64_t PLAYER_ID_CUSTOM_FIELD_KEY = 12585062559377;
inline constexpr int64_t APP_NAME_CUSTOM_FIELD_KEY = 12805574505489;
inline constexpr int64_t APP_VERSION_CUSTOM_FIELD_KEY = 12709236023569;
inline constexpr int64_t ENGINE_VERSION_CUSTOM_FIELD_KEY = 12709256359953;
inline constexpr int64_t PLATFORM_CUSTOM_FIELD_KEY = 12709209229969;
inline constexpr int64_t OS_VERSION_CUSTOM_FIELD_KEY = 12709291207185;
inline constexpr int64_t REGION_CUSTOM_FIELD_KEY = 12709374881169;
inline constexpr int64_t LANGUAGE_CUSTOM_FIELD_KEY = 12805570941585;
inline constexpr int64_t DEVICE_MODEL_CUSTOM_FIELD_KEY = 12709293568401;
inline constexpr int64_t DEVICE_SYSTEM_MEMORY_CUSTOM_FIELD_KEY = 12709314978833;
inline constexpr int64_t DEVICE_GRAPHIC_MEMORY_CUSTOM_FIELD_KEY = 12709316592529;
inline constexpr int64_t DEVICE_BATTERY_LEVEL_CUSTOM_FIELD_KEY = 12709334803985;
inline constexpr int64_t NETWORK_TYPE_CUSTOM_FIELD_KEY = 12805517558289;
inline constexpr int64_t SDK_VERSION_CUSTOM_FIELD_KEY = 12709377868433;
}  // namespace MetadataConfig

/// Returns current information about the player and the device, and adds `fromProvider`. If both contain the same
/// field, that of `fromProvider` is ignored.
Metadata GetMetadata(const Metadata& fromProvider);

}  // namespace Dravo::Modules::CustomerSupportModule
