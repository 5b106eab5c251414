#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"

namespace Stratolance::Match {

/// The looks and sounds of a type of missile, whatever its tier. Templates are content files; empty: none.
struct MissileTemplates {
    std::string missileId;
    std::string trailTemplate, explosionTemplate;
    /// Sound event of the launch; 0: the jet's usual one.
    uint32_t castSfxEvent = 0;
    /// "normal" or "cluster".
    std::string explosionSfxSwitch = "normal";
    /// Of this type's pools; below 1: as the others.
    int overwritePoolSize = 0;

    void Describe(Engine::Fields& fields);
};

/// Those of all types, from content/match/MissileTemplates.json.
class MissileTemplateData {
public:
    static const MissileTemplateData& Current();

    const std::vector<MissileTemplates>& Data() const { return data; }
    /// Also for an id with a tier; null when there are none.
    const MissileTemplates* Get(std::string_view missileId) const;

    MissileTemplateData();
    void Describe(Engine::Fields& fields) { fields("Data", data); }

private:
    std::vector<MissileTemplates> data;
};

}  // namespace Stratolance::Match
