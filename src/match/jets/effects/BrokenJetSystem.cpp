#include "match/jets/effects/BrokenJetSystem.h"

#include <array>

#include "core/audio/AudioManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/ExplosionEffectData.h"
#include "engine/generate/JetModel.h"
#include "match/jets/weapons/TemplatePoolCollection.h"

namespace Stratolance::Match {

using Engine::Mesh;
using Engine::Vector3;

static const Engine::RegisterComponents<BrokenJetPiece, BrokenJetSystem> registered;

namespace {

/// An aircraft in four pieces, each around its own middle.
struct Pieces {
    struct Piece {
        std::shared_ptr<Mesh> mesh = std::make_shared<Mesh>("Wreck");
        Vector3 place;
    };
    std::array<Piece, 4> all;

    Pieces() {
        const Engine::JetRecipe recipe = Engine::JetRecipe::For("dart");
        const Engine::JetModel model(recipe);
        const Mesh& whole = *model.levels.back().front().mesh;
        for (size_t i = 0; i < whole.indices.size(); i += 3) {
            Vector3 middle;
            for (size_t corner = i; corner < i + 3; ++corner) middle += whole.vertices[whole.indices[corner]].position;
            Mesh& mesh = *all[size_t(ShareOf(middle / 3, recipe.bodyWidth))].mesh;
            for (size_t corner = i; corner < i + 3; ++corner) {
                mesh.indices.push_back(uint32_t(mesh.vertices.size()));
                mesh.vertices.push_back(whole.vertices[whole.indices[corner]]);
            }
        }
        for (Piece& piece : all) {
            piece.mesh->ComputeBounds();
            piece.place = piece.mesh->bounds.center;
            for (auto& vertex : piece.mesh->vertices) vertex.position -= piece.place;
            piece.mesh->ComputeBounds();
        }
    }
    static BrokenJetPiece::Share ShareOf(Vector3 place, float bodyWidth) {
        if (place.x < -bodyWidth) return BrokenJetPiece::Share::LeftWing;
        if (place.x > bodyWidth) return BrokenJetPiece::Share::RightWing;
        return place.z > 0 ? BrokenJetPiece::Share::Nose : BrokenJetPiece::Share::Tail;
    }
};
const Engine::WorldLocal<Pieces> aircraft;

/// Between -range / 2 and range / 2 along each axis.
Vector3 AnyPush(Engine::Random& random, float range) {
    const float x = random.Value(), y = random.Value(), z = random.Value();
    return (Vector3{x, y, z} - Vector3::One * 0.5f) * range;
}

}  // namespace

// BrokenJetPiece

void BrokenJetPiece::OnCreate() {
    const Pieces::Piece& piece = aircraft->all[size_t(share)];
    Get<Engine::MeshRenderer>()->mesh = piece.mesh;
    Owner().SetLocalPosition(piece.place);
    startingPosition = piece.place;
    startingRotation = Owner().LocalRotation();
    particleSystem = Owner().GetInChildren<Engine::ParticleSystem>(true);
}

void BrokenJetPiece::Reset() {
    Owner().SetLocalPosition(startingPosition);
    Owner().SetLocalRotation(startingRotation);
    rigidbody->SetVelocity({});
    rigidbody->SetAngularVelocity({});
    if (particleSystem) particleSystem->Restart();
}

// BrokenJetSystem

void BrokenJetSystem::OnCreate() {
    pieces = Owner().GetAllInChildren<BrokenJetPiece>(true);
}

void BrokenJetSystem::OnEnable() {
    Explode();
    ThrowPieces();
}

void BrokenJetSystem::Explode() {
    constexpr float Small = 5, Normal = 15;
    constexpr uint32_t SfxAirCraftExplosionSmall = 3411384412;
    AudioManager::SendAudioEvent(SfxAirCraftExplosionSmall, Owner());
    AerialExplosion* explosion = TemplatePoolCollection::Current().AerialExplosion().GetRandom();
    if (!explosion) return;
    explosion->Owner().SetPosition(Owner().Position());
    explosion->Owner().SetLocalScale(Vector3::One * (isSmallExplosion ? Small : Normal));
    explosion->Owner().SetActive(true);
    explosion->Explosion();
}

void BrokenJetSystem::ThrowPieces() {
    const ExplosionEffectData& data = MatchConfigs().Explosion();
    for (BrokenJetPiece* piece : pieces) {
        piece->Owner().SetActive(!isSmallExplosion);
        const Vector3 force = AnyPush(GetWorld().Randoms(), data.ExplosionPiecesForce());
        const Vector3 torque = AnyPush(GetWorld().Randoms(), data.ExplosionPiecesTorque());
        piece->Rigidbody().AddForce(force);
        piece->Rigidbody().AddRelativeTorque(torque);
    }
}

void BrokenJetSystem::OnFrame() {
    constexpr float Fall = 100;
    const float seconds = GetWorld().Time().Delta();
    Owner().SetPosition(Owner().Position() + Vector3{velocity.x, -Fall, velocity.z} * seconds);
    explosionTimer += seconds;
    if (explosionTimer > ExplosionDuration) explosionFinished();
}

void BrokenJetSystem::OnDisable() {
    explosionTimer = 0;
    for (BrokenJetPiece* piece : pieces) piece->Reset();
}

}  // namespace Stratolance::Match
