/*
 * Builds curves from points and evaluates them by cubic Hermite interpolation, in which each point
 * contributes its value and its slopes. The builders differ in how they choose the slopes. In
 * JSON, pairs go through Curve::Through, while points with slopes are taken over as they are. At
 * searches by time and so needs sorted points, which Through and the JSON reader ensure by
 * sorting.
 */
#include "engine/base/Curve.h"

#include <algorithm>
#include <cmath>

namespace Engine {

Curve Curve::Line(float fromTime, float fromValue, float toTime, float toValue) {
    float slope = toTime == fromTime ? 0 : (toValue - fromValue) / (toTime - fromTime);
    return {{{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}}};
}

// The slopes stay 0 at both ends. From 0 to 1, a quarter of the time gives about 0.16 and half of
// it gives 0.5.
Curve Curve::EaseInOut(float fromTime, float fromValue, float toTime, float toValue) {
    return {{{fromTime, fromValue}, {toTime, toValue}}};
}

Curve Curve::Constant(float value) {
    return {{{0, value}}};
}

Curve Curve::Through(std::vector<Vector2> given) {
    std::stable_sort(given.begin(), given.end(), [](Vector2 a, Vector2 b) { return a.x < b.x; });
    auto slope = [&](size_t i) {
        float time = given[i + 1].x - given[i].x;
        return time <= 0 ? 0 : (given[i + 1].y - given[i].y) / time;
    };
    Curve curve;
    for (size_t i = 0; i < given.size(); ++i) {
        float tangent = 0;
        if (given.size() > 1 && i == 0) {
            tangent = slope(0);
        } else if (i > 0 && i + 1 == given.size()) {
            tangent = slope(i - 1);
        } else if (i > 0) {
            // The harmonic mean of both slopes prevents overshooting. At a peak or a valley the curve is level.
            float before = slope(i - 1), after = slope(i);
            // Slopes of 1 and 3 give 1.5. Requiring equal signs also keeps the sum from being 0.
            if (before * after > 0) tangent = 2 * before * after / (before + after);
        }
        curve.points.push_back({given[i].x, given[i].y, tangent, tangent});
    }
    return curve;
}

float Curve::At(float time) const {
    if (points.empty()) return 0;
    // Written as a negation so that a time that is not a number also ends here.
    if (!(time > points.front().time)) return points.front().value;
    if (time >= points.back().time) return points.back().value;
    auto next = std::upper_bound(points.begin(), points.end(), time,
                                 [](float wanted, const Point& point) { return wanted < point.time; });
    // The checks above leave a.time <= time < b.time, so both points exist and the length isn't 0.
    const Point &a = next[-1], &b = *next;
    if (!std::isfinite(a.out) || !std::isfinite(b.in)) return a.value;
    float length = b.time - a.time, t = (time - a.time) / length;
    float t2 = t * t, t3 = t2 * t;
    // The slopes are per unit of time but t runs from 0 to 1, so they are scaled by the length.
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.out + (3 * t2 - 2 * t3) * b.value +
           (t3 - t2) * length * b.in;
}

void JsonForm<Curve>::Read(const Json& json, Curve& value, JsonReader& reader) {
    std::vector<std::vector<float>> rows;
    reader.Read(json, rows);
    std::vector<Vector2> plain;
    Curve exact;
    for (auto& row : rows) {
        if (row.size() != 2 && row.size() != 4) reader.Fail("a point must be [time, value] or [time, value, in, out]");
        plain.push_back({row[0], row[1]});
        if (row.size() == 4) exact.points.push_back({row[0], row[1], row[2], row[3]});
    }
    // Three rows of which two have slopes compare 2 with 3 and are reported. An empty list passes
    // and gives a curve without points.
    if (!exact.points.empty() && exact.points.size() != rows.size())
        reader.Fail("either all points must have slopes (in, out), or none");
    auto later = [](const Curve::Point& a, const Curve::Point& b) { return a.time < b.time; };
    std::stable_sort(exact.points.begin(), exact.points.end(), later);
    value = exact.points.empty() ? Curve::Through(std::move(plain)) : std::move(exact);
}

Json JsonForm<Curve>::Write(const Curve& value, const JsonWriter&) {
    Json list = Json::array();
    for (auto& point : value.points) {
        list.push_back({Detail::WriteFloat(point.time), Detail::WriteFloat(point.value), Detail::WriteFloat(point.in),
                        Detail::WriteFloat(point.out)});
    }
    return list;
}

}  // namespace Engine
