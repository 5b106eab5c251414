#pragma once

#include <memory>
#include <vector>

#include "engine/base/Mesh.h"
#include "engine/render/Material.h"
#include "engine/world/Entity.h"

namespace Engine {

class Camera;
class LodGroup;

/// Base class of components that draw something at their entity's position.
class Renderer : public Component {
public:
    bool castShadows = true, receiveShadows = true;
    /// Among transparent objects, those with a higher order are drawn over the others, regardless of distance.
    int sortingOrder = 0;

    // Each part of the mesh has a material in the slot with the same index. Several renderers can share a material.
    int MaterialCount() const { return int(materials.size()); }
    std::shared_ptr<Material> SharedMaterial(int slot = 0) const;
    void SetSharedMaterial(std::shared_ptr<Material> material, int slot = 0);
    const std::vector<std::shared_ptr<Material>>& SharedMaterials() const { return materials; }
    void SetSharedMaterials(std::vector<std::shared_ptr<Material>> value);
    /// Returns a copy of the slot's material that only this renderer uses. The first call creates it. Throws if the
    /// slot has no material.
    Material& OwnMaterial(int slot = 0);

    /// Shader values for this renderer only. They override those of its materials.
    const Block& GetBlock() const { return block; }
    void SetBlock(const Block& value) { block = value; }

    /// Returns true if any camera saw the object in the last frame.
    bool Visible() const;

    /// Returns the mesh to draw, or null if there is nothing to draw. Some renderers build it for the camera that is
    /// drawing.
    virtual const Mesh* GetMesh() = 0;
    /// Returns the matrix from the mesh to the world.
    virtual const Matrix4& Place() { return Owner().LocalToWorld(); }
    /// Computes a sphere in the world that contains the whole object.
    virtual void Sphere(Vector3& center, float& radius);

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    friend struct RenderScene;
    friend class LodGroup;

    std::vector<std::shared_ptr<Material>> materials;
    /// Slots with a material that OwnMaterial created, one bit each.
    uint32_t owned = 0;
    Block block;
    int seenInFrame = -1;
    /// Index in RenderScene::renderers, or -1 if disabled.
    int place = -1;
    Ref<LodGroup> group;
    /// Levels of `group` that show this renderer, one bit each.
    uint32_t levels = 0;
};

/// Draws a mesh.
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

/// Shows one of several versions of an object, depending on its size on the screen (level of detail).
class LodGroup final : public Component {
public:
    struct Level {
        /// Smallest size at which this level is shown, as a fraction of the screen's height.
        float size = 0;
        std::vector<Ref<Renderer>> renderers;

        void Describe(Fields& fields);
    };

    /// Takes the levels from the most to the least detailed. If the object is too small even for the last one, it isn't
    /// drawn.
    void SetLevels(std::vector<Level> value);
    const std::vector<Level>& Levels() const { return levels; }

    /// Radius of the object around its entity.
    float radius = 1;
    /// Draws the object's shadow with the next less detailed level.
    bool coarseShadows = false;
    /// Returns the index of the level to show, or -1 if the object is too small to be drawn.
    int LevelFor(const Camera& camera) const;

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnDestroy() override;

private:
    std::vector<Level> levels;
};

/// Finds out which of many spheres a camera sees.
class VisibilityQuery {
public:
    struct Sphere {
        Vector3 center;
        float radius = 0;
    };
    std::vector<Sphere> spheres;

    /// Writes the indexes of the visible spheres to `visible`, in ascending order. Reuse the vector to avoid
    /// allocations.
    void Find(const Camera& camera, std::vector<int>& visible) const;
};

}  // namespace Engine
