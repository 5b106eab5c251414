#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// Forces that act on the pieces of a destroyed jet.
struct ExplosionConfig {
    float explosionPiecesTorque = 0, explosionPiecesForce = 0;

    void Describe(Engine::Fields& fields) {
        fields("ExplosionPiecesTorque", explosionPiecesTorque)("ExplosionPiecesForce", explosionPiecesForce);
    }
};

class ExplosionEffectData : public RemoteConfigurableData<ExplosionConfig> {
public:
    float ExplosionPiecesTorque() const { return RemoteConfig().explosionPiecesTorque; }
    float ExplosionPiecesForce() const { return RemoteConfig().explosionPiecesForce; }
};

}  // namespace Stratolance
