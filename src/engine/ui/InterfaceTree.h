#pragma once

#include <functional>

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
    void OrderChanged() {
        orderValid = false;
        ++version;
    }
    /// The same graphics look different.
    void LookChanged() {
        paintValid = false;
        ++version;
    }

    void NeedsLayout(LayoutGroup& group);
    void LayOut();

    /// What overlays show; the same list until something changes.
    const PaintList& Paint();
    /// What canvases in the scene show, and those of cameras; below all overlays.
    const PaintList& PaintScene();

    /// What stops pointers at a point of the screen, the top-most first, until visit returns false.
    void VisitHits(Vector2 screenPoint, const std::function<bool(const InterfaceHit&)>& visit);
    /// Grows whenever something looks different.
    uint32_t Version() const { return version; }
    /// A point of the screen in the units of a rectangle.
    Vector2 ToLocal(const RectTransform& rect, Vector2 screenPoint) const;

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
        /// Says where and how large it is shown.
        const Canvas* outermost;
        size_t firstItem, itemCount;
    };
    /// How a canvas is looked at. One that stands in the scene is drawn in its own units, by a matrix.
    struct View {
        float pixelsPerUnit = 1;
        int matrix = -1;
        Matrix4 fromWorld, toClip;
    };

    static bool Deeper(const Waiting& a, const Waiting& b) { return a.depth > b.depth; }
    void Sort();
    int GroupAbove(const Entity& entity);
    void Collect(Entity& entity, const Canvas& surface, int clip, int group);
    void PrepareGroups();
    void PrepareClips(const View& view);
    void Emit(const Surface& surface, const View& view, PaintList& list);
    void EmitItem(const Item& item, const View& view, PaintList& list);
    /// Draws into a list, again if the atlas was rearranged meanwhile.
    template <class Draw>
    void Fill(PaintList& list, Draw draw);
    void Finish(PaintList& list);
    bool IsVisibleAt(int clip, Vector2 screenPoint) const;
    const BrushMesh& MeshOf(Graphic& graphic, float scale);

    /// Draws when the world's device asks for it.
    void FollowDevice();

    World& world;
    Subscription drawing;
    std::vector<Canvas*> canvases;
    std::vector<Item> items;
    std::vector<Clip> clips;
    std::vector<Group> groups;
    std::vector<Surface> surfaces;
    std::vector<int32_t> moved;
    /// A heap, the highest in the tree first.
    std::vector<Waiting> toArrange;
    PaintList overlay, scene;
    Atlas atlas;
    bool orderValid = false, paintValid = false;
    uint32_t version = 0;
};

}  // namespace Engine
