#pragma once

#include "engine/render/PaintList.h"
#include "engine/ui/Atlas.h"
#include "engine/ui/BrushMesh.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Pointer.h"

namespace Engine {

/// The inside of a world's interface: which graphics are drawn in which order, what has to be arranged, and the
/// finished triangles. Nothing here runs for a screen that doesn't change.
class InterfaceTree {
public:
    explicit InterfaceTree(World& world);
    static InterfaceTree& Of(World& world);

    void AddCanvas(Canvas& canvas);
    void RemoveCanvas(Canvas& canvas);
    /// Something was added, removed, moved among its siblings, switched on or off.
    void OrderChanged() { orderValid = false; }
    /// The same graphics look different.
    void LookChanged() { paintValid = false; }

    void NeedsLayout(LayoutGroup& group);
    void LayOut();

    /// What overlays show; the same list until something changes.
    const PaintList& Paint();
    /// What the canvases of one camera show.
    const PaintList& PaintFor(Entity& camera, const Matrix4& viewProjection);

    std::vector<InterfaceHit> HitsAt(Vector2 screenPoint);
    /// A point of the screen in the units of a rectangle.
    Vector2 ToLocal(const RectTransform& rect, Vector2 screenPoint);

    Atlas& GetAtlas() { return atlas; }

private:
    struct Waiting {
        int depth;
        Ref<LayoutGroup> group;
    };
    struct Item {
        Graphic* graphic;
        int clip, group;  // places in the lists below; -1 for none
    };
    struct Clip {
        Mask* mask;
        int outer;
        Rect area;
    };
    struct Group {
        CanvasGroup* group;
        int outer;
        float alpha;
        bool blocks;
    };
    struct Surface {
        Canvas* canvas;
        size_t firstItem, itemCount;
        /// Of a canvas in the world, as last seen.
        Matrix4 toClip;
    };

    static bool Deeper(const Waiting& a, const Waiting& b) { return a.depth > b.depth; }
    void Sort();
    void Collect(Entity& entity, const Canvas& surface, int clip, int group);
    void PrepareGroups();
    void PrepareClips(const Matrix4* fromWorld);
    void Emit(const Surface& surface, PaintList& list, int matrix);
    void EmitItem(const Item& item, PaintList& list, int matrix, const Matrix4* fromWorld, float canvasScale);
    void Finish(PaintList& list);
    const BrushMesh& MeshOf(Graphic& graphic, float scale);

    World& world;
    std::vector<Canvas*> canvases;
    std::vector<Item> items;
    std::vector<Clip> clips;
    std::vector<Group> groups;
    std::vector<Surface> surfaces;
    std::vector<int32_t> moved;
    /// A heap, the highest in the tree first.
    std::vector<Waiting> toArrange;
    PaintList overlay, others;
    Atlas atlas;
    bool orderValid = false, paintValid = false;
};

}  // namespace Engine
