#pragma once

#include <memory>
#include <vector>

#include "engine/base/Mesh.h"
#include "engine/render/Material.h"
#include "engine/world/Entity.h"

namespace Engine {

class Camera;
class LodGroup;

/// Shows something in the scene at its entity's place, as that is when the frame is drawn.
class Renderer : public Component {
public:
    bool castShadows = true, receiveShadows = true;
    /// Transparent objects of higher order cover those of lower order, whatever the distance.
    int sortingOrder = 0;

    // Materials, one for each part of the mesh. Shared by all renderers that were given them.
    int MaterialCount() const { return int(materials.size()); }
    std::shared_ptr<Material> SharedMaterial(int slot = 0) const;
    void SetSharedMaterial(std::shared_ptr<Material> material, int slot = 0);
    const std::vector<std::shared_ptr<Material>>& SharedMaterials() const { return materials; }
    void SetSharedMaterials(std::vector<std::shared_ptr<Material>> value);
    /// A copy of its own, made at the first call and used from then on. The slot must hold a material.
    Material& OwnMaterial(int slot = 0);

    /// Values for this renderer alone; its materials stay shared.
    const Block& GetBlock() const { return block; }
    void SetBlock(const Block& value) { block = value; }

    /// Whether a camera saw it in the last frame.
    bool Visible() const;

    /// Null when there is nothing to draw. May be built for the camera that is drawing.
    virtual const Mesh* GetMesh() = 0;
    /// From the mesh into the world.
    virtual const Matrix4& Place() { return Owner().LocalToWorld(); }
    /// A sphere in the world around it.
    virtual void Sphere(Vector3& center, float& radius);

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    friend struct RenderScene;
    friend class LodGroup;

    std::vector<std::shared_ptr<Material>> materials;
    /// Slots whose material is its own.
    uint32_t owned = 0;
    Block block;
    int seenInFrame = -1;
    /// Place in the world's list; -1 when disabled.
    int place = -1;
    Ref<LodGroup> group;
    uint32_t levels = 0;
};

/// Shows a mesh.
class MeshRenderer : public Renderer {
public:
    std::shared_ptr<const Mesh> mesh;

    const Mesh* GetMesh() override { return mesh.get(); }
    void Sphere(Vector3& center, float& radius) override;
    void Describe(Fields& fields) override;

private:
    Vector3 center;
    float radius = 0;
    uint32_t placeVersion = ~0u;
    const Mesh* measured = nullptr;
    uint32_t meshVersion = 0;
};

/// Shows one of several forms of an object, by how large it is on the screen.
class LodGroup final : public Component {
public:
    struct Level {
        /// The least share of the screen's height.
        float size = 0;
        std::vector<Ref<Renderer>> renderers;

        void Describe(Fields& fields);
    };

    /// From the finest to the coarsest; below the last one's size nothing is shown.
    void SetLevels(std::vector<Level> value);
    const std::vector<Level>& Levels() const { return levels; }

    /// Radius of the object around its entity.
    float radius = 1;
    /// Shadows are drawn from the next coarser form.
    bool coarseShadows = false;
    /// -1 when it is too small to be seen.
    int LevelFor(const Camera& camera) const;

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnDestroy() override;

private:
    std::vector<Level> levels;
};

/// Tells which of many spheres a camera sees.
class VisibilityQuery {
public:
    struct Sphere {
        Vector3 center;
        float radius = 0;
    };
    std::vector<Sphere> spheres;

    /// The indexes of those that the camera sees, in ascending order, into a vector that is refilled.
    void Find(const Camera& camera, std::vector<int>& visible) const;
};

}  // namespace Engine
