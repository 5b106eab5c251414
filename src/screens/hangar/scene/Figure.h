#pragma once

#include <initializer_list>

#include "engine/generate/MeshBuilder.h"
#include "engine/render/Material.h"
#include "engine/world/Entity.h"

/// Builds the people in the hangar from simple shapes.
namespace Stratolance::Figure {

/// A horizontal cross-section of a body, in metres.
struct Cut {
    float y, halfWidth, halfDepth, z = 0;
};

void AddBody(Engine::MeshBuilder& mesh, uint32_t color, std::initializer_list<Cut> cuts, float x = 0);

/// Creates a child entity for the mesh, so that it can move separately.
Engine::Entity& ShowPiece(const char* name, Engine::Entity& parent, Engine::Vector3 place,
                          const Engine::MeshBuilder& mesh, std::shared_ptr<Engine::Material> material);

}  // namespace Stratolance::Figure
