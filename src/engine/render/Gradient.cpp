/*
 * Evaluates a colour gradient by linear interpolation between sorted points, and converts it to
 * and from JSON.
 */
#include "engine/render/Gradient.h"

namespace Engine {

Color Gradient::At(float t) const {
    if (points.empty()) return Color::White;
    // Written as a negation so that NaN also returns the first colour.
    if (!(t > points.front().at)) return points.front().color;
    for (size_t i = 1; i < points.size(); ++i) {
        // The strict comparison lets the later of two points at the same position win: with both
        // at 0.5, t = 0.5 passes both. The interval used therefore has a width above zero.
        if (t < points[i].at)
            return Lerp(points[i - 1].color, points[i].color, InverseLerp(points[i - 1].at, points[i].at, t));
    }
    return points.back().color;
}

void JsonForm<Gradient>::Read(const Json& json, Gradient& value, JsonReader& reader) {
    if (!json.is_array() || json.empty() || !json[0].is_array()) {
        Color color;
        reader.Read(json, color);
        value = color;
        return;
    }
    value.points.clear();
    for (size_t i = 0; i < json.size(); ++i) {
        if (!json[i].is_array() || json[i].size() != 2) reader.Fail("a point is [at, colour]");
        Gradient::Point point;
        reader.ReadAt(std::to_string(i), json[i][0], point.at);
        reader.ReadAt(std::to_string(i), json[i][1], point.color);
        value.points.push_back(point);
    }
}

Json JsonForm<Gradient>::Write(const Gradient& value, const JsonWriter& writer) {
    Json list = Json::array();
    for (auto& point : value.points) list.push_back({writer.Write(point.at), writer.Write(point.color)});
    return list;
}

}  // namespace Engine
