/*
 * Maps C++ identifiers to the strings by which shaders know a parameter or keyword, so that C++
 * code can set them without repeating the strings. ShaderProps holds fixed names, and LayerProps
 * builds one set of names per layer from a prefix. A string must match the shader's spelling
 * exactly, while the C++ identifier may differ, as LODData and "_LodData" do.
 */
#pragma once

#include <array>
#include <string>

#include "engine/render/Block.h"

namespace Stratolance::Match {

/// Names of parameters and keywords that the shaders of land, plants and water share.
struct ShaderProps {
    using Name = Engine::ShaderName;

    inline static const Name BoxSize = "_BoxSize", HeightMap = "_HeightMap", NormalMap = "_NormalMap",
                             NormalScale = "_NormalScale", ControlMap = "_ControlMap", ColorMap = "_ColorMap",
                             Resolution = "_SegmentResolution", ResolutionInv = "_SegmentResolutionInv",
                             VertCount = "_SegmentVertCount", LODData = "_LodData", LODRange = "_LodRange",
                             CameraPos = "_CameraPos", CurrentLod = "_CurrentLod", TexelSize = "_TexelSize",
                             SegmentData = "_SegmentData", LodBias = "_LodBias", RandomSeed = "_RandomSeed",
                             HeightLayerHeight = "_HeightLayer_Height", HeightLayerFade = "_HeightLayer_HeightFade",
                             AmbientLight = "_ambientLight", DepthBlendRange = "_DitheredDepthBlendRange";

    // Keywords with Off in their name disable a feature, so callers pass the negated setting. The
    // water renderer sets ReceiveShadowsOffKeyword to !receiveShadows, for example.
    inline static const Name ProceduralKeyword = "_PROCEDURAL", ReconstructNormalsKeyword = "_RECONSTRUCT_NORMALS",
                             PerPixelNormalsKeyword = "_PIXEL_NORMALS", ControlMapKeyword = "_CONTROLMAP",
                             HeightLayerKeyword = "_HEIGHT_LAYER",
                             EnvReflectionsOffKeyword = "_ENVIRONMENTREFLECTIONS_OFF",
                             ReceiveShadowsOffKeyword = "_RECEIVE_SHADOWS_OFF",
                             SpecularOffKeyword = "_SPECULARHIGHLIGHTS_OFF",
                             DepthBlendKeyword = "_DITHERED_DEPTH_BLEND";
    /// Indexed by LayerMode, by the number of layers minus 1, and by ColorMapMode.
    inline static const std::array<Name, 3> LayerModeKeywords{"_LAYERMODE_PBR", "_LAYERMODE_COLOR",
                                                              "_LAYERMODE_GRADIENT"};
    // Three layers select index 2, which is "_LAYERCOUNT_THREE". A count of 0 or above 4 has no
    // entry.
    inline static const std::array<Name, 4> LayerCountKeywords{"_LAYERCOUNT_ONE", "_LAYERCOUNT_TWO",
                                                               "_LAYERCOUNT_THREE", "_LAYERCOUNT_FOUR"};
    inline static const std::array<Name, 3> ColorMapModeKeywords{"_COLORMAPMODE_OFF", "_COLORMAPMODE_TINT",
                                                                 "_COLORMAPMODE_REPLACE"};
};

/// Parameter names of one terrain layer.
struct LayerProps {
    using Name = Engine::ShaderName;

    // A prefix of "_Rock" gives "_Rock_TerrainMap", "_Rock_Color0" and so on. The prefix must
    // bring its own leading underscore, because only the one after it is added here.
    explicit LayerProps(const std::string& prefix)
        : Texture(prefix + "_TerrainMap"),
          TextureST(prefix + "_TerrainMap_ST"),
          ColorBase(prefix + "_Color0"),
          ColorTop(prefix + "_Color1"),
          Bias(prefix + "_ColorBias"),
          Contrast(prefix + "_ColorContrast"),
          NormalStrength(prefix + "_NormalIntensity"),
          Roughness(prefix + "_Roughness") {}

    Name Texture, TextureST, ColorBase, ColorTop, Bias, Contrast, NormalStrength, Roughness;

    // Has as many elements as LayerCountKeywords, so the two sizes must change together.
    static const std::array<LayerProps, 4>& Layers();
    static const LayerProps& HeightLayer();
};

}  // namespace Stratolance::Match
