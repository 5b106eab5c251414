#pragma once

#include <bit>
#include <cstring>
#include <limits>
#include <utility>

#include "engine/physics/Lanes.h"
#include "engine/physics/Shape.h"

namespace Engine::Detail {

/// Finds the triangles of a height field near a path or a box. Starts with large groups of cells and skips those whose
/// highest point is too low. Positions are relative to the field's centre and axes, with its scale applied.
struct FieldWalk {
    const HeightField& field;
    /// Position of the first cell's corner, and the size of a cell.
    float x0, z0, cellX, cellZ;
    float scaleY;

    explicit FieldWalk(const Shape& shape)
        : field(*shape.field),
          x0(field.area.x * shape.size.x),
          z0(field.area.y * shape.size.z),
          cellX(field.cellSize.x * shape.size.x),
          cellZ(field.cellSize.y * shape.size.z),
          scaleY(shape.size.y) {}

    float HeightAt(Vector3 point) const {
        return field.HeightAt(field.area.x + (point.x - x0) / cellX * field.cellSize.x,
                              field.area.y + (point.z - z0) / cellZ * field.cellSize.y) *
               scaleY;
    }
    /// Returns true if the point is within the field's area, at any height.
    bool IsAbove(Vector3 point) const {
        return point.x >= x0 && point.x <= x0 + float(field.samplesX - 1) * cellX && point.z >= z0 &&
               point.z <= z0 + float(field.samplesZ - 1) * cellZ;
    }

    /// Calls visit(triangle) for the triangles near a path, nearer cells first. The visitor may shorten path.length.
    template <class Visit>
    void Along(const Path& path, Visit visit) const {
        Vector3 end = path.start + path.direction * path.length, reach = Vector3::One * path.radius;
        Group group = Around(Least(path.start, end) - reach, Greatest(path.start, end) + reach);
        if (group.depth < 0) return;
        constexpr float AlmostNothing = 1e-20f;
        auto axis = [&](float start, float step, float zero, float cell) {
            float inverse = cell / (std::abs(step) < AlmostNothing ? AlmostNothing : step);
            float place = (start - zero) / cell, wide = inverse < 0 ? -path.radius / cell : path.radius / cell;
            return Axis{place + wide, place - wide, inverse};
        };
        Along(path, axis(path.start.x, path.direction.x, x0, cellX), axis(path.start.z, path.direction.z, z0, cellZ),
              group, visit);
    }
    /// Calls visit(triangle) for triangles inside or under a box. Skips groups of cells that are lower than the box's
    /// bottom.
    template <class Visit>
    void Within(const Box& box, Visit visit) const {
        Group group = Around(box.low, box.high);
        if (group.depth >= 0) Within(box, group, visit);
    }
    /// Returns true if all ground under the box is certainly lower than its bottom. This quick test misses some cases
    /// and then returns false.
    bool IsBelow(const Box& box) const {
        Group group = Around(box.low, box.high);
        return group.depth < 0 || !Any(Highest(group) * scaleY >= box.low.y);
    }

private:
    /// A group of 2 × 2 cells. At depth 0 these are the field's own cells; each further depth doubles their size.
    struct Group {
        int depth, x, z;
    };
    /// One axis of a path, in units of cells: the start positions for entering and for leaving a cell, which differ by
    /// the path's radius, and the path length per cell.
    struct Axis {
        float meets, leaves, inverse;
    };

    /// Returns the highest point of each cell in the group.
    Lanes Highest(const Group& group) const {
        if (group.depth == 0) return HighestOfCells(group.x * 2, group.z * 2);
        const HeightField::Level& level = field.levels[size_t(group.depth) - 1];
        Lanes highest;
        std::memcpy(&highest, &level.highest[size_t(group.z * level.groupsX + group.x)], sizeof highest);
        return highest;
    }

    /// Returns the highest points of 2 × 2 of the field's own cells. Cells beyond its last column or row get the lowest
    /// possible value.
    Lanes HighestOfCells(int x, int z) const {
        constexpr float None = -std::numeric_limits<float>::max();
        const bool right = x + 2 < field.samplesX, above = z + 2 < field.samplesZ;
        auto edges = [&](int row) {  // highest point of each cell's edge along x
            const float* at = &field.heights[size_t(z + row) * size_t(field.samplesX) + size_t(x)];
            return std::pair(std::max(at[0], at[1]), right ? std::max(at[1], at[2]) : None);
        };
        const auto [low, lowRight] = edges(0);
        const auto [middle, middleRight] = edges(1);
        const auto [high, highRight] = above ? edges(2) : std::pair(None, None);
        return Lanes{std::max(low, middle), std::max(lowRight, middleRight), above ? std::max(middle, high) : None,
                     above ? std::max(middleRight, highRight) : None};
    }

    /// Returns the smallest group that contains the rectangle, or one with depth -1 if the rectangle is outside the
    /// field.
    Group Around(Vector3 low, Vector3 high) const {
        float lastX = float(field.samplesX - 2), lastZ = float(field.samplesZ - 2);
        float lowX = (low.x - x0) / cellX, highX = (high.x - x0) / cellX;
        float lowZ = (low.z - z0) / cellZ, highZ = (high.z - z0) / cellZ;
        if (!(highX >= 0 && highZ >= 0 && lowX <= lastX + 1 && lowZ <= lastZ + 1)) return {-1, 0, 0};
        int x = int(Clamp(lowX, 0.0f, lastX)), z = int(Clamp(lowZ, 0.0f, lastZ));
        int differentX = x ^ int(Clamp(highX, 0.0f, lastX)), differentZ = z ^ int(Clamp(highZ, 0.0f, lastZ));
        int depth = std::max(int(std::bit_width(unsigned(differentX | differentZ))) - 1, 0);
        return {depth, x >> (depth + 1), z >> (depth + 1)};
    }

    template <class Visit>
    void Along(const Path& path, Axis alongX, Axis alongZ, Group group, Visit& visit) const {
        float size = float(1 << group.depth), x = float(group.x) * 2 * size, z = float(group.z) * 2 * size;
        Lanes lowX{x, x + size, x, x + size}, lowZ{z, z, z + size, z + size};
        auto narrow = [size](Lanes low, const Axis& along, Lanes& enter, Lanes& leave) {
            Lanes first = along.inverse < 0 ? low + size : low, last = along.inverse < 0 ? low : low + size;
            enter = Greatest(enter, (first - along.meets) * along.inverse);
            leave = Least(leave, (last - along.leaves) * along.inverse);
        };
        Lanes enter{}, leave = Lanes{} + path.length;
        narrow(lowX, alongX, enter, leave);
        narrow(lowZ, alongZ, enter, leave);
        Lanes lowest = (path.direction.y < 0 ? leave : enter) * path.direction.y + (path.start.y - path.radius);
        LaneMask near = (enter <= leave) & (lowest <= Highest(group) * scaleY);
        if (!Any(near)) return;
        int nearest = (alongX.inverse < 0 ? 1 : 0) + (alongZ.inverse < 0 ? 2 : 0);
        for (int i = 0; i < 4; ++i) {
            int lane = i ^ nearest;
            if (!near[lane] || enter[lane] > path.length) continue;
            int cellX = group.x * 2 + (lane & 1), cellZ = group.z * 2 + (lane >> 1);
            if (group.depth == 0) {
                VisitCell(cellX, cellZ, visit);
            } else {
                Along(path, alongX, alongZ, {group.depth - 1, cellX, cellZ}, visit);
            }
        }
    }

    template <class Visit>
    void Within(const Box& box, Group group, Visit& visit) const {
        Lanes highest = Highest(group) * scaleY;
        for (int lane = 0; lane < 4; ++lane) {
            if (highest[lane] < box.low.y) continue;
            int x = group.x * 2 + (lane & 1), z = group.z * 2 + (lane >> 1);
            if (x0 + float(x << group.depth) * cellX > box.high.x ||
                x0 + float((x + 1) << group.depth) * cellX < box.low.x ||
                z0 + float(z << group.depth) * cellZ > box.high.z ||
                z0 + float((z + 1) << group.depth) * cellZ < box.low.z) {
                continue;
            }
            if (group.depth == 0) {
                VisitCell(x, z, visit);
            } else {
                Within(box, {group.depth - 1, x, z}, visit);
            }
        }
    }

    template <class Visit>
    void VisitCell(int x, int z, Visit& visit) const {
        const float* low = &field.heights[size_t(z) * size_t(field.samplesX) + size_t(x)];
        const float* high = low + field.samplesX;
        Vector3 a{x0 + float(x) * cellX, low[0] * scaleY, z0 + float(z) * cellZ};
        Vector3 d{x0 + float(x + 1) * cellX, high[1] * scaleY, z0 + float(z + 1) * cellZ};
        Vector3 b{a.x, high[0] * scaleY, d.z}, c{d.x, low[1] * scaleY, a.z};
        visit(Triangle{a, b, c});
        visit(Triangle{b, d, c});
    }
};

}  // namespace Engine::Detail
