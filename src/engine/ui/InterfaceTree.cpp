/*
 * Turns the active widgets below all canvases into lists of quads for the graphics device, and
 * finds the widgets at a point of the screen. Data passes through fixed stages: LayOut settles the
 * rectangles, Sort flattens the hierarchy into items, clips, groups and surfaces, the Prepare
 * methods compute opacity and clip areas, and EmitItem appends vertices and commands. Items refer
 * to clips and groups by index, so Sort rebuilds these lists together. The flags orderValid and
 * paintValid and the list of moved entities decide which stages run again. Hit tests use the same
 * sorted items backwards, so that they agree with what is drawn on top.
 */
#include "engine/ui/InterfaceTree.h"

#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Screen.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const WorldLocal<InterfaceTree> trees;

/// Offset for rounding to whole pixels. It is slightly more than a half, because rounding errors could otherwise move
/// the corners of one shape in different directions if its pivot lies between two pixels.
constexpr float Nearest = 0.5f + 1 / 64.0f;

/// Returns the entity's position in the scene hierarchy, in a form that can be compared.
std::vector<int> PlaceInScenes(World& world, const Entity& entity) {
    // The path is collected from the entity up to its root, then reversed, so that comparing two
    // vectors compares the outermost level first. {0, 2, 1} comes before {0, 3}, and a parent
    // comes before its children because its path is a prefix of theirs.
    std::vector<int> path;
    for (const Entity* at = &entity; at; at = at->Parent()) path.push_back(at->SiblingIndex());
    int scene = -1;  // entities that outlive scenes come first
    auto& all = world.GetScenes().All();
    for (size_t i = 0; i < all.size(); ++i) {
        if (all[i].get() == &entity.GetScene()) scene = int(i);
    }
    path.push_back(scene);
    std::reverse(path.begin(), path.end());
    return path;
}

/// Returns the scale at which a graphic is drawn. While its size is animated, this changes only in a few steps, so that
/// letters aren't drawn again in every frame.
float DrawingScale(float scale, float canvasScale) {
    // Only the resolution of the mesh follows these steps; EmitItem still applies the exact matrix
    // to the positions. With a canvas scale of 2 and a scale of 2.3, the ratio is 1.15, so the
    // mesh is drawn for 2 * 1.25 = 2.5.
    float ratio = scale / canvasScale;
    if (std::abs(ratio - 1) < 1e-3f) return canvasScale;
    // The tolerance of 2% keeps a graphic that slightly overshoots a step, such as 1.01, from
    // switching to the next one.
    for (float step : {0.5f, 0.75f, 1.0f, 1.25f, 1.5f, 2.0f, 3.0f, 4.0f}) {
        if (ratio <= step * 1.02f) return canvasScale * step;
    }
    return canvasScale * 6;
}

/// Multiplies each channel; 255 stands for 1.
uint32_t Multiply(uint32_t color, uint32_t tint) {
    if (tint == 0xFFFFFFFF) return color;
    auto channel = [=](int shift) {
        // Divides by 255 with rounding, but without a division. For 128 * 128 the product is
        // 16512, adding its upper part 64 gives 16576, and the shift leaves 64, the rounded value
        // of 64.25.
        uint32_t product = (color >> shift & 255) * (tint >> shift & 255) + 128;
        return (product + (product >> 8)) >> 8 << shift;
    };
    // A tint that only fades needs one multiplication instead of four.
    if ((tint & 0xFFFFFF) == 0xFFFFFF) return (color & 0xFFFFFF) | channel(24);
    return channel(0) | channel(8) | channel(16) | channel(24);
}

/// Rounds to a whole pixel, faster than std::floor. The cast to int rounds towards zero, so an offset makes all
/// positions near the screen positive. Those far outside are clamped, because they are invisible.
float WholePixel(float value) {
    // 10.5 becomes 16395.02 with both offsets, is cut to 16395 and returns 11. Without Aside, -1.7
    // would end as -1 instead of -2, because the cast cuts towards zero.
    constexpr float Aside = 16384;
    return float(int(std::min(std::max(value + Aside + Nearest, 0.0f), 4 * Aside))) - Aside;
}

Rect Intersection(const Rect& a, const Rect& b) {
    // Rectangles that don't overlap give a width or height of 0, never a negative one. EmitItem
    // relies on this to skip graphics that are clipped away.
    float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0.0f, std::min(a.Right(), b.Right()) - x), std::max(0.0f, std::min(a.Top(), b.Top()) - y)};
}

Rect AreaAround(const Matrix4& matrix, Vector2 low, Vector2 high) {
    // All four corners are needed because the matrix can rotate the rectangle. The result is the
    // upright box around it, which is larger than the rotated shape itself.
    Vector3 corners[] = {TransformPoint(matrix, {low.x, low.y, 0}), TransformPoint(matrix, {low.x, high.y, 0}),
                         TransformPoint(matrix, {high.x, high.y, 0}), TransformPoint(matrix, {high.x, low.y, 0})};
    float left = corners[0].x, right = left, bottom = corners[0].y, top = bottom;
    for (const Vector3& corner : corners) {
        left = std::min(left, corner.x);
        right = std::max(right, corner.x);
        bottom = std::min(bottom, corner.y);
        top = std::max(top, corner.y);
    }
    return {left, bottom, right - left, top - bottom};
}

/// Returns the area of the screen that a rectangle covers, or the whole screen if a part of it is behind the camera.
/// The matrix converts to clip space.
Rect OnScreen(const Matrix4& toClip, const Rect& area, Vector2 screen) {
    // The bounds start reversed, so that the first corner replaces all of them.
    float left = screen.x, right = 0, bottom = screen.y, top = 0;
    for (Vector2 corner :
         {Vector2{area.x, area.y}, {area.x, area.Top()}, {area.Right(), area.Top()}, {area.Right(), area.y}}) {
        Vector4 p = toClip * Vector4{corner.x, corner.y, 0, 1};
        // Dividing by such a w would mirror the corner or fail. The whole screen as a result clips
        // too little rather than too much.
        if (p.w <= 0) return {0, 0, screen.x, screen.y};
        // Clip space reaches from -1 to 1. On a screen 1920 pixels wide, 0.5 becomes 1.5 / 2 *
        // 1920 = 1440.
        float x = (p.x / p.w + 1) / 2 * screen.x, y = (p.y / p.w + 1) / 2 * screen.y;
        left = std::min(left, x);
        right = std::max(right, x);
        bottom = std::min(bottom, y);
        top = std::max(top, y);
    }
    return {left, bottom, right - left, top - bottom};
}

/// Resolution of widgets on canvases in the 3D scene.
constexpr float PixelsPerUnitInScene = 2;
}  // namespace

InterfaceTree::InterfaceTree(World& world) : world(world) {
    // The function keeps a pointer to this tree, so the tree must stay at its address while the
    // system can run. FollowDevice is called in each update but returns at once while a
    // subscription exists.
    FindSystem(world.Loop(), typeid(Phase::UpdateInterface))->update = [this] {
        FollowDevice();
        LayOut();
    };
    InterfaceInput::Of(world);
}

InterfaceTree& InterfaceTree::Of(World& world) {
    return trees.Get(world);
}

void InterfaceTree::AddCanvas(Canvas& canvas) {
    // The pointer isn't owned, so a canvas must be removed before it is destroyed. The order of
    // this list doesn't matter, because Sort determines the drawing order.
    canvases.push_back(&canvas);
    OrderChanged();
}

void InterfaceTree::RemoveCanvas(Canvas& canvas) {
    std::erase(canvases, &canvas);
    OrderChanged();
}

// Layout

void InterfaceTree::NeedsLayout(LayoutGroup& group) {
    // A group is in the heap at most once. The flag stays set while LayOut arranges the group, so
    // requests that it causes for itself in that time are ignored.
    if (group.waits) return;
    group.waits = true;
    int depth = 0;
    // The depth is counted only here. Moving the entity afterwards doesn't change the place of its
    // entry in the heap.
    for (const Entity* at = &group.Owner(); at; at = at->Parent()) ++depth;
    toArrange.push_back({depth, &group});
    std::push_heap(toArrange.begin(), toArrange.end(), Deeper);
}

void InterfaceTree::LayOut() {
    // Outer groups are arranged first. The limit stops groups whose layout changes again and again by mistake.
    for (int left = 100'000; !toArrange.empty(); --left) {
        // The entry leaves the heap before the group is arranged, because arranging can schedule
        // other groups and change the vector.
        std::pop_heap(toArrange.begin(), toArrange.end(), Deeper);
        Ref<LayoutGroup> group = std::move(toArrange.back().group);
        toArrange.pop_back();
        if (!group) continue;
        // Once the limit is reached, the remaining groups are only taken from the heap and not
        // arranged, so that the loop ends. Their flags are still reset, which lets them be
        // scheduled again later.
        if (left > 0 && group->IsActiveAndEnabled()) {
            group->FitContent();
            group->Arrange();
        }
        group->waits = false;
        if (left == 0) Log(LogLevel::Error, "[Interface] the layout of " + group->Owner().Path() + " never settles");
    }
}

// The order of drawing

void InterfaceTree::Sort() {
    struct Root {
        Canvas* canvas;
        std::vector<int> place;
    };
    std::vector<Root> roots;
    for (Canvas* canvas : canvases) {
        // The place is computed once for each canvas, not in the comparison, which runs many times
        // during sorting.
        if (canvas->IsRoot()) roots.push_back({canvas, PlaceInScenes(world, canvas->Owner())});
    }
    // What comes first is drawn first and thus lies below. Overlays come after all other canvases,
    // whatever their sorting order; within each kind, a higher sorting order wins, then the later
    // place in the hierarchy.
    std::sort(roots.begin(), roots.end(), [](const Root& a, const Root& b) {
        auto isOverlay = [](const Root& root) { return root.canvas->Outermost().GetMode() == Canvas::Mode::Overlay; };
        if (isOverlay(a) != isOverlay(b)) return isOverlay(b);
        if (a.canvas->SortingOrder() != b.canvas->SortingOrder()) {
            return a.canvas->SortingOrder() < b.canvas->SortingOrder();
        }
        return a.place < b.place;
    });
    items.clear();
    clips.clear();
    groups.clear();
    surfaces.clear();
    for (Root& root : roots) {
        size_t first = items.size();
        // The walk starts without a clip, so masks above a root canvas don't cut it, while groups
        // above it still count.
        Collect(root.canvas->Owner(), *root.canvas, -1, GroupAbove(root.canvas->Owner()));
        surfaces.push_back({root.canvas, &root.canvas->Outermost(), first, items.size() - first});
    }
    orderValid = true;
    // The cached triangles were made from the old items, so a new order always requires painting
    // again.
    paintValid = false;
}

/// Returns the index of the nearest group above the entity, or -1 if there is none. Groups also affect the canvases
/// below them.
int InterfaceTree::GroupAbove(const Entity& entity) {
    for (const Entity* at = entity.Parent(); at; at = at->Parent()) {
        RectTransform* rect = RectTransform::Find(*at);
        if (!rect || !rect->group) continue;
        // The recursion adds outer groups before the inner one is pushed. PrepareGroups needs this
        // order, because it reads the result of the outer group.
        int outer = rect->group->IgnoresParentGroups() ? -1 : GroupAbove(*at);
        groups.push_back({rect->group, outer, 1, true});
        return int(groups.size()) - 1;
    }
    return -1;
}

void InterfaceTree::Collect(Entity& entity, const Canvas& surface, int clip, int group) {
    // Parents are added before their children, and earlier siblings before later ones, so children
    // are drawn over their parents. An inactive entity hides everything below it.
    if (!entity.ActiveInHierarchy()) return;
    if (RectTransform* rect = RectTransform::Find(entity)) {
        Canvas* canvas = rect->canvas;
        // The surface's own canvas is exempt, since it may override the sorting itself and the
        // walk would otherwise end where it starts. Other canvases that are disabled or override
        // the sorting end this branch of the walk.
        if (canvas && canvas != &surface && (!canvas->Enabled() || canvas->OverridesSorting())) return;
        if (rect->group) {
            groups.push_back({rect->group, rect->group->IgnoresParentGroups() ? -1 : group, 1, true});
            group = int(groups.size()) - 1;
        }
        for (Graphic* graphic = rect->graphics; graphic; graphic = graphic->nextHere) {
            items.push_back({graphic, clip, group});
        }
        // The mask is added after the entity's own graphics, so it cuts only what lies below it in
        // the hierarchy.
        if (rect->mask) {
            clips.push_back({rect->mask, clip, {}});
            clip = int(clips.size()) - 1;
        }
    }
    for (int i = 0; i < entity.ChildCount(); ++i) Collect(entity.Child(i), surface, clip, group);
}

void InterfaceTree::PrepareGroups() {
    // One pass is enough because outer groups have lower indexes. An alpha of 0.5 within another
    // 0.5 gives 0.25, and a group that doesn't block pointers also stops the groups inside it from
    // blocking, unless they ignore their parents.
    for (Group& group : groups) {
        group.alpha = group.group->Alpha() * (group.outer >= 0 ? groups[size_t(group.outer)].alpha : 1);
        group.blocks = group.group->BlocksRaycasts() && (group.outer < 0 || groups[size_t(group.outer)].blocks);
    }
}

void InterfaceTree::PrepareClips(const View& view) {
    Vector2 screen = Screen::Of(world).Size();
    // Outer clips come first here too, so each area is cut by one that is already finished. The
    // areas hold for one view only: the next call overwrites them, so Emit must follow before
    // that.
    for (Clip& clip : clips) {
        Rect area = clip.mask->Area();
        const Matrix4& place = clip.mask->Owner().LocalToWorld();
        if (view.matrix < 0) {
            clip.area = AreaAround(place, {area.x, area.y}, {area.Right(), area.Top()});
        } else {
            // From right to left, this converts from the mask to the world, to the canvas and to
            // clip space.
            clip.area = OnScreen(view.toClip * view.fromWorld * place, area, screen);
        }
        Rect outer = clip.outer >= 0 ? clips[size_t(clip.outer)].area : Rect{0, 0, screen.x, screen.y};
        clip.area = Intersection(clip.area, outer);
    }
}

// Triangles

void InterfaceTree::FollowDevice() {
    if (drawing) return;
    Screen::Of(world);  // adopts the size of a new display
    drawing = GraphicsDevice::Of(world).OnDrawInterface.Subscribe([this] {
        GraphicsDevice& device = GraphicsDevice::Of(world);
        const auto paint = [&device](const PaintList& list) {
            // An empty list leaves the device's current target untouched.
            if (list.commands.empty()) return;
            // Widgets may have drawn into textures while the list was made.
            device.SetTarget({});
            device.Paint(list);
        };
        paint(PaintScene());
        paint(Paint());
    });
}

template <class Draw>
void InterfaceTree::Fill(PaintList& list, Draw draw) {
    for (int attempt = 0; attempt < 3; ++attempt) {
        uint32_t generation = atlas.Generation();
        // The size matters as well as the generation, because texture coordinates are divided by
        // it. A tile at 64 is at 0.125 in an atlas of 512, but at 0.0625 in one of 1024.
        int size = atlas.Size();
        // The indices stay valid: see Finish.
        list.vertices.clear();
        list.commands.clear();
        list.matrices.clear();
        PrepareGroups();
        draw();
        // A repetition usually finds its tiles in the atlas already. The limit of three attempts
        // prevents an endless loop if the graphics don't fit together.
        if (generation == atlas.Generation() && size == atlas.Size()) break;
    }
    Finish(list);
}

const PaintList& InterfaceTree::Paint() {
    // Layout comes first because it can move widgets, which the test of `moved` below must see.
    LayOut();
    if (!orderValid) Sort();
    if (paintValid && moved.empty()) return overlay;
    Fill(overlay, [this] {
        // Cleared before drawing, because EmitItem registers each graphic's entity again.
        // Movements after this call then fill the list and invalidate the cache.
        moved.clear();
        PrepareClips({});
        for (const Surface& surface : surfaces) {
            if (surface.outermost->GetMode() != Canvas::Mode::Overlay) continue;
            Emit(surface, {surface.outermost->ScaleFactor()}, overlay);
        }
    });
    paintValid = true;
    return overlay;
}

const PaintList& InterfaceTree::PaintScene() {
    LayOut();
    if (!orderValid) Sort();
    // Unlike the overlay, this list is made anew in each call, since a moving camera changes it
    // without any change to a widget. Only the meshes of the graphics are reused.
    bool any = std::any_of(surfaces.begin(), surfaces.end(), [](const Surface& surface) {
        return surface.outermost->GetMode() != Canvas::Mode::Overlay;
    });
    if (!any) {
        scene.Clear();
        return scene;
    }
    Fill(scene, [this] {
        for (const Surface& surface : surfaces) {
            const Canvas& canvas = *surface.outermost;
            if (canvas.GetMode() == Canvas::Mode::Overlay) continue;
            const Camera* camera = canvas.ShownBy();
            if (!camera) continue;
            View view{canvas.ScaleFactor()};
            // Canvases in the mode Camera skip this block and keep the matrix -1, so they are
            // drawn in pixels like overlays.
            if (canvas.GetMode() == Canvas::Mode::World) {
                view.pixelsPerUnit = PixelsPerUnitInScene;
                // The index is taken before the matrix is added. Fill empties the list of matrices
                // for each attempt, so the indexes start at 0 again.
                view.matrix = int(scene.matrices.size());
                view.fromWorld = Inverse(canvas.Owner().LocalToWorld());
                view.toClip = camera->ViewProjection() * canvas.Owner().LocalToWorld();
                scene.matrices.push_back(view.toClip);
            }
            PrepareClips(view);
            Emit(surface, view, scene);
        }
    });
    return scene;
}

void InterfaceTree::Emit(const Surface& surface, const View& view, PaintList& list) {
    for (size_t i = surface.firstItem; i < surface.firstItem + surface.itemCount; ++i) EmitItem(items[i], view, list);
}

const BrushMesh& InterfaceTree::MeshOf(Graphic& graphic, float scale) {
    if (!graphic.mesh) graphic.mesh = std::make_unique<BrushMesh>();
    BrushMesh& mesh = *graphic.mesh;
    // If drawing fills up the atlas, it is cleared, and the tiles that were added first are lost. In that case, draws
    // again.
    for (int attempt = 0; attempt < 3 && (mesh.scale != scale || mesh.atlas != atlas.Generation()); ++attempt) {
        mesh.Clear();
        mesh.scale = scale;
        // The generation is stored before OnDraw. If drawing clears the atlas, the stored number
        // no longer matches and the loop draws once more.
        mesh.atlas = atlas.Generation();
        mesh.area = graphic.GetRect().LocalRect();
        Brush brush(mesh.area, scale, mesh, atlas, graphic.GetWorld());
        graphic.OnDraw(brush);
        // The bounds come from the vertices and not from the rectangle, because a graphic may draw
        // beyond it. EmitItem uses them to skip what is out of sight.
        mesh.low = mesh.high = mesh.vertices.empty() ? Vector2() : mesh.vertices[0].position;
        for (auto& vertex : mesh.vertices) {
            mesh.low = {std::min(mesh.low.x, vertex.position.x), std::min(mesh.low.y, vertex.position.y)};
            mesh.high = {std::max(mesh.high.x, vertex.position.x), std::max(mesh.high.y, vertex.position.y)};
        }
    }
    return mesh;
}

void InterfaceTree::EmitItem(const Item& item, const View& view, PaintList& list) {
    Graphic& graphic = *item.graphic;
    Entity& entity = graphic.Owner();
    Matrix4 place = entity.LocalToWorld();
    bool onScreen = view.matrix < 0;
    if (onScreen) {
        // This must come before the early returns below. Otherwise a graphic that is invisible or
        // clipped now wouldn't cause a new painting when it moves into view.
        entity.WatchPlace(&moved);
    } else {
        place = view.fromWorld * place;
    }
    float alpha = item.group >= 0 ? groups[size_t(item.group)].alpha : 1;
    Color color = graphic.GetColor();
    // Only the alpha of the graphic's color remains in the tint, as OnDraw has already used the
    // color itself.
    if (graphic.DrawsOwnColor()) color = Color::White.WithAlpha(color.a);
    uint32_t tint = PackColor(color * graphic.shade * Color::White.WithAlpha(alpha));
    // The upper byte is the alpha. Leaving here saves making a mesh for a graphic that is
    // completely transparent.
    if (tint >> 24 == 0) return;

    // These are the first two rows of the matrix's columns: both axes and the position. Depth is
    // dropped, so on a canvas in the scene everything is drawn in the plane of the canvas.
    Vector2 right{place.m[0], place.m[1]}, up{place.m[4], place.m[5]}, origin{place.m[12], place.m[13]};
    float scale = Length(right) * (onScreen ? 1 : view.pixelsPerUnit);
    const BrushMesh& mesh = MeshOf(graphic, DrawingScale(scale, view.pixelsPerUnit));
    if (mesh.vertices.empty()) return;

    Vector2 screen = Screen::Of(world).Size();
    Rect clip = item.clip >= 0 ? clips[size_t(item.clip)].area : Rect{0, 0, screen.x, screen.y};
    if (clip.width <= 0 || clip.height <= 0) return;
    // This test is only possible in pixels. On a canvas in the scene, the mesh is in canvas units
    // while the clip is in pixels.
    if (onScreen && !clip.Overlaps(AreaAround(place, mesh.low, mesh.high))) return;

    // The comparisons are exact on purpose. Only without rotation and at the very scale of the
    // mesh does a tile match the pixels; otherwise rounding each corner could distort the shape.
    bool straight = onScreen && right.y == 0 && up.x == 0 && right.x == mesh.scale && up.y == mesh.scale;
    float texel = 1 / float(atlas.Size());
    size_t from = 0;
    for (const BrushMesh::Part& part : mesh.parts) {
        uint32_t first = uint32_t(list.vertices.size());
        list.vertices.resize(first + part.vertexCount);
        PaintVertex* out = &list.vertices[first];
        bool snaps = straight && part.snaps;
        // Parts without their own texture use the atlas and hold coordinates in its pixels, so
        // these are divided by its size.
        float uvScale = part.texture ? 1 : texel;
        for (uint32_t i = 0; i < part.vertexCount; ++i) {
            const BrushMesh::Vertex& in = mesh.vertices[from + i];
            Vector2 position = right * in.position.x + up * in.position.y + origin;
            if (snaps) position = {WholePixel(position.x), WholePixel(position.y)};
            out[i].position = position;
            out[i].uv = in.uv * uvScale;
            out[i].color = Multiply(in.color, tint);
        }
        from += part.vertexCount;

        // Each quad has 4 vertices and 6 indices, so 8 vertices need 12 indices. The number of
        // vertices must be a multiple of 4.
        uint32_t indices = part.vertexCount / 4 * 6;
        PaintCommand* last = list.commands.empty() ? nullptr : &list.commands.back();
        // Only the last command can be extended, because joining an earlier one would change what
        // covers what. Parts that use the atlas all have a null texture here and can therefore
        // share a command.
        if (last && last->texture == part.texture.get() && last->material == graphic.GetMaterial() &&
            last->clip == clip && last->matrix == view.matrix) {
            last->indexCount += indices;
        } else {
            PaintCommand command;
            command.texture = part.texture.get();
            command.material = graphic.GetMaterial();
            command.firstIndex = first / 4 * 6;
            command.indexCount = indices;
            command.clip = clip;
            command.matrix = view.matrix;
            list.commands.push_back(command);
        }
    }
}

/// Adds indices and the atlas. Everything consists of quads, whose indices are always the same, so only those of
/// additional quads are written.
void InterfaceTree::Finish(PaintList& list) {
    size_t quads = list.vertices.size() / 4, known = list.indices.size() / 6;
    // Resizing keeps the existing indices, and a shorter list leaves nothing to write. Quad 2 gets
    // 8, 9, 10 and 8, 10, 11: two triangles that share a diagonal.
    list.indices.resize(quads * 6);
    for (size_t quad = known; quad < quads; ++quad) {
        uint32_t corner = uint32_t(quad * 4);
        uint32_t* out = &list.indices[quad * 6];
        out[0] = out[3] = corner;
        out[1] = corner + 1;
        out[2] = out[4] = corner + 2;
        out[5] = corner + 3;
    }
    // The texture is requested after all drawing, when no more tiles are added for this list.
    const Texture* texture = atlas.GetTexture();
    for (PaintCommand& command : list.commands) {
        if (!command.texture) command.texture = texture;
    }
}

// Points of the screen

Vector2 InterfaceTree::ToLocal(const RectTransform& rect, Vector2 screenPoint) const {
    constexpr Vector2 Nowhere{-1e9f, -1e9f};
    // Outside the mode World, a point in pixels is also a position in the world, with a depth of
    // 0.
    Vector3 point{screenPoint.x, screenPoint.y, 0};
    const Canvas* canvas = rect.GetCanvas();
    if (canvas) canvas = &canvas->Outermost();
    if (canvas && canvas->GetMode() == Canvas::Mode::World) {
        const Camera* camera = canvas->ShownBy();
        if (!camera) return Nowhere;
        // Finds where the ray through the point meets the plane of the canvas, by solving two equations for x and y.
        Matrix4 toClip = camera->ViewProjection() * canvas->Owner().LocalToWorld();
        Vector2 screen = Screen::Of(world).Size();
        float u = screenPoint.x / screen.x * 2 - 1, v = screenPoint.y / screen.y * 2 - 1;
        const float* m = toClip.m;
        // A point (x, y) of the canvas appears at u if m[0]x + m[4]y + m[12] = u(m[3]x + m[7]y +
        // m[15]). Sorted by x and y, this is ax + by = c; the same for v gives dx + ey = f.
        float a = m[0] - u * m[3], b = m[4] - u * m[7], c = u * m[15] - m[12];
        float d = m[1] - v * m[3], e = m[5] - v * m[7], f = v * m[15] - m[13];
        float determinant = a * e - b * d;
        // The canvas is seen exactly from its edge, so the ray has no single point in common with
        // it.
        if (determinant == 0) return Nowhere;
        Vector3 onCanvas{(c * e - b * f) / determinant, (a * f - c * d) / determinant, 0};
        if ((toClip * Vector4{onCanvas.x, onCanvas.y, 0, 1}).w <= 0) return Nowhere;  // behind the camera
        point = canvas->Owner().TransformPoint(onCanvas);
    }
    Vector3 local = rect.Owner().InverseTransformPoint(point);
    return {local.x, local.y};
}

bool InterfaceTree::IsVisibleAt(int clip, Vector2 screenPoint) const {
    // Goes from the innermost mask outwards, and each must contain the point. The test uses the
    // mask's own units, so it is exact for rotated masks, while drawing clips to the upright box
    // around them. Collect adds only masks found through a RectTransform, so Find has a result
    // here.
    for (; clip >= 0; clip = clips[size_t(clip)].outer) {
        const Mask& mask = *clips[size_t(clip)].mask;
        if (!mask.Area().Contains(RectTransform::Find(mask.Owner())->FromScreen(screenPoint))) return false;
    }
    return true;
}

void InterfaceTree::VisitHits(Vector2 screenPoint, const std::function<bool(const InterfaceHit&)>& visit) {
    LayOut();
    if (!orderValid) Sort();
    PrepareGroups();
    // The comparison happens before the decrement, so the unsigned index can count down to 0
    // without wrapping around.
    for (size_t s = surfaces.size(); s-- > 0;) {
        const Surface& surface = surfaces[s];
        if (!surface.canvas->ReceivesPointers()) continue;
        for (size_t i = surface.firstItem + surface.itemCount; i-- > surface.firstItem;) {
            const Item& item = items[i];
            // Opacity isn't tested, so a transparent graphic still blocks pointers unless its
            // group prevents it.
            if (!item.graphic->IsRaycastTarget() || (item.group >= 0 && !groups[size_t(item.group)].blocks)) continue;
            if (!item.graphic->GetRect().Contains(screenPoint) || !IsVisibleAt(item.clip, screenPoint)) continue;
            // An entity with several graphics can be visited more than once. Calling OrderChanged
            // during a visit is possible, because it only sets a flag and the items stay as they
            // are until the next Sort.
            if (!visit({&item.graphic->Owner(), surface.canvas})) return;
        }
    }
}

}  // namespace Engine
