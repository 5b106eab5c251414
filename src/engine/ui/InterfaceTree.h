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

/// The internals of a world's UI: the drawing order of all graphics, the layout groups that must be arranged, and the
/// finished triangles. Does no work while nothing on the screen changes.
class InterfaceTree {
public:
    explicit InterfaceTree(World& world);
    static InterfaceTree& Of(World& world);

    void AddCanvas(Canvas& canvas);
    void RemoveCanvas(Canvas& canvas);
    /// Call this after a widget was added, removed, moved among its siblings, enabled or disabled.
    void OrderChanged() {
        orderValid = false;
        ++version;
    }
    /// Call this after a graphic changed its look but not its place in the drawing order.
    void LookChanged() {
        paintValid = false;
        ++version;
    }

    /// Schedules a group for the next LayOut.
    void NeedsLayout(LayoutGroup& group);
    /// Arranges all scheduled groups, outer ones first.
    void LayOut();

    /// Returns the triangles of all overlay canvases. Cached until something changes.
    const PaintList& Paint();
    /// Returns the triangles of the canvases in the modes World and Camera, which are drawn below all overlays.
    const PaintList& PaintScene();

    /// Calls visit for each widget that blocks pointers at a point of the screen, topmost first, until visit returns
    /// false.
    void VisitHits(Vector2 screenPoint, const std::function<bool(const InterfaceHit&)>& visit);
    /// Increased whenever something may look different.
    uint32_t Version() const { return version; }
    /// Converts a point of the screen to the units of a rectangle.
    Vector2 ToLocal(const RectTransform& rect, Vector2 screenPoint) const;

private:
    /// A layout group that must be arranged, and its depth in the hierarchy.
    struct Waiting {
        int depth;
        Ref<LayoutGroup> group;
    };
    struct Item {
        Graphic* graphic;
        int clip, group;  // indexes in `clips` and `groups`; -1 for none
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
        /// The canvas that determines the mode and the scale.
        const Canvas* outermost;
        size_t firstItem, itemCount;
    };
    /// How a canvas is shown. Canvases in the 3D scene are drawn in their own units, with a matrix; for the others,
    /// `matrix` is -1.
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
    /// Fills a list by calling `draw`. Repeats this if the atlas changed meanwhile, which makes texture coordinates
    /// invalid.
    template <class Draw>
    void Fill(PaintList& list, Draw draw);
    void Finish(PaintList& list);
    bool IsVisibleAt(int clip, Vector2 screenPoint) const;
    const BrushMesh& MeshOf(Graphic& graphic, float scale);

    /// Subscribes to the world's graphics device, so that the UI is drawn. Does nothing if already subscribed.
    void FollowDevice();

    World& world;
    Subscription drawing;
    std::vector<Canvas*> canvases;
    std::vector<Item> items;
    std::vector<Clip> clips;
    std::vector<Group> groups;
    std::vector<Surface> surfaces;
    /// Not empty if an entity with graphics has moved since the last Paint; see Entity::WatchPlace.
    std::vector<int32_t> moved;
    /// A heap with the group highest in the hierarchy first.
    std::vector<Waiting> toArrange;
    PaintList overlay, scene;
    Atlas atlas;
    bool orderValid = false, paintValid = false;
    uint32_t version = 0;
};

}  // namespace Engine
