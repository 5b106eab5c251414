#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"

namespace Stratolance::Match {

/// Effects and sounds for a type of missile, independent of its tier. Templates are names of content files; empty if
/// there is none.
struct MissileTemplates {
    std::string missileId;
    std::string trailTemplate, explosionTemplate;
    /// Sound event of the launch. If it is 0, the jet's usual sound is played.
    uint32_t castSfxEvent = 0;
    /// "normal" or "cluster".
    std::string explosionSfxSwitch = "normal";
    /// Number of explosions and trails of this type that are created in advance. Below 1, the default number is used.
    int overwritePoolSize = 0;

    void Describe(Engine::Fields& fields);
};

/// The templates of all types. Read from content/match/MissileTemplates.json.
class MissileTemplateData {
public:
    static const MissileTemplateData& Current();

    const std::vector<MissileTemplates>& Data() const { return data; }
    /// Finds a type by the id of a missile, with or without a tier. Null if the type has no templates.
    const MissileTemplates* Get(std::string_view missileId) const;

    MissileTemplateData();
    void Describe(Engine::Fields& fields) { fields("Data", data); }

private:
    std::vector<MissileTemplates> data;
};

}  // namespace Stratolance::Match
