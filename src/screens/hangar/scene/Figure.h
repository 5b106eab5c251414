#pragma once

#include <initializer_list>

#include "engine/generate/MeshBuilder.h"
#include "engine/render/Material.h"
#include "engine/world/Entity.h"

/// What the people of the hangar are made of.
namespace Stratolance::Figure {

/// One cut through a body that stands along the y axis.
struct Cut {
    float y, halfWidth, halfDepth, z = 0;
};

void AddBody(Engine::MeshBuilder& mesh, uint32_t color, std::initializer_list<Cut> cuts, float x = 0);

/// A part of its own, so that it can move.
Engine::Entity& ShowPiece(const char* name, Engine::Entity& parent, Engine::Vector3 place,
                          const Engine::MeshBuilder& mesh, std::shared_ptr<Engine::Material> material);

}  // namespace Stratolance::Figure
