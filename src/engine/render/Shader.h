#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/render/Block.h"

namespace Engine {

/// Numbers as materials store them ("_SrcBlend" 5).
enum class BlendFactor : uint8_t {
    Zero,
    One,
    DestinationColor,
    SourceColor,
    OneMinusDestinationColor,
    SourceAlpha,
    OneMinusSourceColor,
    DestinationAlpha,
    OneMinusDestinationAlpha,
    SourceAlphaSaturate,
    OneMinusSourceAlpha
};
enum class CullMode : uint8_t { Off, Front, Back };
enum class DepthTest : uint8_t { Always, LessEqual, Less, Equal, Greater };

/// How surfaces are drawn: GLSL in content/shaders/<Name>.glsl, with passes and keyword variants. Lines that steer it:
///     #pragma property _BaseMap white          a value that materials start with: a texture of Texture's own (white,
///                                              black, grey, normal, noise)
///     #pragma property _BaseColor 1 1 1 1      or one to four numbers
///     #pragma keywords _EMISSION _FOG          each is defined as 1 in variants that have it switched on
///     #pragma queue 3000                       order: 1000 first, 2000 solid, from 2501 transparent; opaque by default
///     #pragma type Transparent                 which pass of a replacement shader stands in for this one
///     #include "Common.glsl"
///     #pragma pass Forward                     begins a pass; what stands above belongs to all of them
///     #pragma blend SourceAlpha OneMinusSourceAlpha    or the material's numbers: #pragma blend _SrcBlend _DstBlend
///     #pragma cull off                         or front, or a property; back by default
///     #pragma depth less off                   test (always, lequal, less, equal, greater), then writing on or off
///     #pragma offset 1 1                       moves depths away, by slope and in steps
///     #pragma mask rgb                         the channels that are written
///     #pragma vertex                           begins the vertex stage, then fragment the other one
/// VARYING declares what goes from one stage to the other.
class Shader {
public:
    struct Line {
        int file;
        int number;
        std::string text;
    };
    /// A number, or a property to read it from.
    struct Setting {
        int value = 0;
        int property = -1;
    };
    struct Pass {
        ShaderName name = "";
        std::vector<Line> common, vertex, fragment;
        bool blends = false;
        Setting source, destination, cull{int(CullMode::Back)}, depthWrite{1};
        DepthTest depthTest = DepthTest::LessEqual;
        float slopeOffset = 0, stepOffset = 0;
        uint8_t colorMask = 15;
    };

    /// Kept by the current world. Null when there is no such file or it can't be read; the log says why.
    static std::shared_ptr<const Shader> Find(std::string_view name);
    /// Reads files again that changed since, and brings the new text to the device. For the time of writing shaders.
    static void ReloadChanged();

    const std::string& Name() const { return name; }
    const std::vector<Pass>& Passes() const { return passes; }
    /// -1 when there is none.
    int FindPass(ShaderName pass) const;
    /// At most 64; a variant is a set of bits.
    const std::vector<ShaderName>& Keywords() const { return keywords; }
    const Block& Defaults() const { return defaults; }
    int Queue() const { return queue; }
    ShaderName Type() const { return type; }
    /// Names of the files that lines stem from.
    const std::vector<std::string>& Files() const { return files; }
    /// Grows when the file is read again.
    int Version() const { return version; }

    /// What a device keeps of the shader.
    struct Compiled {
        virtual ~Compiled() = default;
    };
    mutable std::shared_ptr<Compiled> compiled;

private:
    friend struct ShaderReader;

    std::string name;
    std::vector<Pass> passes;
    std::vector<ShaderName> keywords;
    Block defaults;
    int queue = 2000;
    ShaderName type = "Opaque";
    std::vector<std::string> files;
    std::vector<std::filesystem::path> places;
    std::filesystem::file_time_type newest{};
    int version = 0;
};

}  // namespace Engine
