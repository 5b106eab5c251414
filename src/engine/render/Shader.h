#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/render/Block.h"

namespace Engine {

/// Blend factors. Materials store them as numbers ("_SrcBlend": 5), so their order must not change.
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

/// A GLSL program that draws surfaces, loaded from content/shaders/<Name>.glsl. It has one or more passes, and variants
/// for its keywords. These directives control it:
///     #pragma property _BaseMap white          default value of a material property: a texture that Texture::Named
///                                              knows (white, black, grey, normal, noise)
///     #pragma property _BaseColor 1 1 1 1      … or one to four numbers
///     #pragma keywords _EMISSION _FOG          each one is defined as 1 in the variants that enable it
///     #pragma queue 3000                       drawing order: 2000 is opaque, the default; above 2500 is transparent
///     #pragma type Transparent                 selects the pass of a replacement shader; see Camera::SetReplacement
///     #include "Common.glsl"
///     #pragma pass Forward                     begins a pass; all passes share the code above the first one
///     #pragma blend SourceAlpha OneMinusSourceAlpha    or material properties: #pragma blend _SrcBlend _DstBlend
///     #pragma cull off                         or front, back (the default) or a material property
///     #pragma depth less off                   test (always, lequal, less, equal, greater), then writing (on, off)
///     #pragma offset 1 1                       moves the surface back in depth: factor for its slope, constant steps
///     #pragma mask rgb                         colour channels that are written
///     #pragma vertex                           begins the vertex stage; "#pragma fragment" begins the fragment stage
/// Declare values that the vertex stage passes to the fragment stage with VARYING.
class Shader {
public:
    struct Line {
        int file;
        int number;
        std::string text;
    };
    /// A number, or the id of the material property that contains it.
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

    /// Returns the shader, which the current world caches. Null if the file doesn't exist or has an error, which is
    /// logged.
    static std::shared_ptr<const Shader> Find(std::string_view name);
    /// Reloads shaders whose files have changed, so that their authors see the result in the running game.
    static void ReloadChanged();

    const std::string& Name() const { return name; }
    const std::vector<Pass>& Passes() const { return passes; }
    /// Returns -1 if there is no such pass.
    int FindPass(ShaderName pass) const;
    /// Keywords that select variants. There are at most 64, because a variant is stored as 64 bits.
    const std::vector<ShaderName>& Keywords() const { return keywords; }
    const Block& Defaults() const { return defaults; }
    int Queue() const { return queue; }
    ShaderName Type() const { return type; }
    /// Names of the files that Line::file refers to.
    const std::vector<std::string>& Files() const { return files; }
    /// Increased when the shader is reloaded.
    int Version() const { return version; }

    /// Base class for the compiled programs that a graphics device attaches to the shader.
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
