/*
 * Draws a world's images with OpenGL 4.5. A frame runs from BeginFrame, which frees dead objects
 * and completes finished readbacks, through targets, draws, copies and interface painting to
 * FinishFrame, which presents the screen. Draws go through UseProgram, which picks a shader
 * variant and sets its uniforms, textures and fixed state. `state` mirrors what OpenGL has bound
 * in order to skip repeated calls, so code that changes such a binding directly must update it
 * too. Depth is stored reversed, 1 near and 0 far, and matrices, tests, clears and offsets all
 * depend on that.
 */
#include "engine/render/gl/GlDevice.h"

#include <epoxy/gl.h>

#include <cstring>

#include "engine/world/World.h"

namespace Engine {
namespace {
/// Logs each message only once, because a faulty draw causes it in every frame.
void APIENTRY LogProblem(GLenum, GLenum type, GLuint, GLenum severity, GLsizei length, const GLchar* message,
                         const void* said) {
    if (type != GL_DEBUG_TYPE_ERROR && severity != GL_DEBUG_SEVERITY_HIGH) return;
    std::string text(message, size_t(std::max(length, 0)));
    auto& before = *static_cast<std::set<std::string>*>(const_cast<void*>(said));
    // After 100 different messages nothing more is logged. This also limits the memory of the set
    // if messages contain changing numbers.
    if (before.size() < 100 && before.insert(text).second) Log(LogLevel::Error, "OpenGL: " + text);
}

// Returns 0, which OpenGL takes as "no texture", for null and for textures that don't belong to
// this kind of device.
uint32_t NameOf(const Texture* texture) {
    auto own = dynamic_cast<const GlTexture*>(texture);
    return own ? own->name : 0;
}
}  // namespace

GraphicsDevice& GraphicsDevice::OpenOffscreen(World& world, int width, int height) {
    DisplayFacts display;
    display.width = width;
    display.height = height;
    return GlDevice::Install(world, GlContext::MakeOffscreen(), display);
}

GlDevice& GlDevice::Install(World& world, std::unique_ptr<GlContext> context, const DisplayFacts& display) {
    auto device = std::make_unique<GlDevice>(std::move(context), display);
    return static_cast<GlDevice&>(GraphicsDevice::Install(world, std::move(device)));
}

GlDevice::GlDevice(std::unique_ptr<GlContext> given, const DisplayFacts& facts) : context(std::move(given)) {
    display = facts;
    shared->context = context.get();
    // Everything below needs a current context, even the version query.
    context->MakeCurrent();
    if (epoxy_gl_version() < 45) throw std::runtime_error("the graphics driver has no OpenGL 4.5");
    // Has to run before the code below, which already depends on shared->software.
    ReadFacts();
    glDebugMessageCallback(LogProblem, &problems);
    glEnable(GL_DEBUG_OUTPUT);
    // Makes OpenGL report problems on this thread, where the log belongs to the device's world.
    glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS);

    // Keeps depth from 0 to 1 as the matrices produce it. OpenGL's default would map -1 to 1 onto
    // that range and lose the precision that reversed floating-point depth has far away.
    glClipControl(GL_LOWER_LEFT, GL_ZERO_TO_ONE);
    glFrontFace(GL_CW);
    // With software rendering, filtering across the edges of a cube texture doubles the cost of reading it.
    if (!shared->software) glEnable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
    glDisable(GL_PRIMITIVE_RESTART);
    glCreateVertexArrays(1, &emptyArray);
    glCreateSamplers(1, &shadowSampler);
    glSamplerParameteri(shadowSampler, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    // A lookup gives 1, lit, if the reference depth is at least the stored one, because nearer
    // surfaces have greater depths.
    glSamplerParameteri(shadowSampler, GL_TEXTURE_COMPARE_FUNC, GL_GEQUAL);
    glSamplerParameteri(shadowSampler, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glSamplerParameteri(shadowSampler, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glSamplerParameteri(shadowSampler, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    TextureOptions depth;
    depth.format = TextureFormat::Depth32F;
    // BindTextures uses this texture where a material has no shadow map. With a depth of 0, the
    // far end, each reference from 0 to 1 passes the comparison, so nothing is in shadow.
    noShadow = MakeTexture(depth, {});
}

GlDevice::~GlDevice() {
    context->MakeCurrent();
    for (auto& reading : readings) reading.source.Cancel();
    screen = nullptr;
    // Uploaded meshes hold `shared` as well and can outlive the device, so it must not keep a
    // pointer to the context.
    shared->context = nullptr;
}

void GlDevice::ReadFacts() {
    auto text = [](GLenum what) { return std::string(reinterpret_cast<const char*>(glGetString(what))); };
    auto number = [](GLenum what) {
        GLint value = 0;
        glGetIntegerv(what, &value);
        return int(value);
    };
    facts.name = text(GL_RENDERER);
    facts.vendor = text(GL_VENDOR);
    facts.version = text(GL_VERSION);
    facts.interface = "OpenGL 4.5";
    facts.shaderLevel = 50;
    facts.maxTextureSize = number(GL_MAX_TEXTURE_SIZE);
    facts.targetCount = number(GL_MAX_DRAW_BUFFERS);
    facts.software =
        facts.name.find("llvmpipe") != std::string::npos || facts.name.find("softpipe") != std::string::npos;
    shared->software = facts.software;
    // The values are divided by 1024 to get megabytes.
    if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info")) {
        facts.memoryMegabytes = number(0x9047) / 1024;
    } else if (epoxy_has_gl_extension("GL_ATI_meminfo")) {
        GLint free[4] = {};
        glGetIntegerv(0x87FC, free);
        facts.memoryMegabytes = free[0] / 1024;
    }
    // Applies if neither extension exists, and also if the driver reports less than one megabyte:
    // 512 / 1024 is 0 in integers.
    if (facts.memoryMegabytes <= 0) facts.memoryMegabytes = 2048;
}

std::shared_ptr<Texture> GlDevice::MakeTexture(const TextureOptions& options, std::span<const std::byte> pixels) {
    context->MakeCurrent();
    return std::make_shared<GlTexture>(options, shared, pixels);
}

// Creates the texture on first use and replaces it when the size of the display has changed.
// IsWindow compares with the current texture, so an old one that somebody still holds no longer
// counts as the window.
const std::shared_ptr<Texture>& GlDevice::Screen() const {
    if (!screen || screen->Width() != display.width || screen->Height() != display.height) {
        TextureOptions options;
        options.width = std::max(display.width, 1);
        options.height = std::max(display.height, 1);
        options.target = true;
        screen = const_cast<GlDevice*>(this)->MakeTexture(options, {});
    }
    return screen;
}

// Targets

bool GlDevice::IsWindow(const Texture& texture) const {
    // With software rendering, copying the finished image takes a millisecond, so it is drawn directly into the window.
    return shared->software && &texture == screen.get() && context->HasWindow();
}

void GlDevice::FetchFromWindow(const Texture& texture) {
    // Copies from the read framebuffer, which stays 0, the window, because SetTarget binds only
    // the draw framebuffer and the other calls here name their framebuffers explicitly. Needed
    // before anything reads the screen texture, which otherwise misses what was drawn directly
    // into the window.
    if (IsWindow(texture)) glCopyTextureSubImage2D(NameOf(&texture), 0, 0, 0, 0, 0, texture.Width(), texture.Height());
}

uint32_t GlDevice::FramebufferFor(const Texture& texture, const Texture* depth, int slice, int level) {
    if (IsWindow(texture)) return 0;
    uint32_t color = NameOf(&texture), depthName = depth ? NameOf(depth) : 0;
    // Framebuffers are kept for each combination of textures, slice and level. DeleteUnusedObjects
    // removes them together with their textures; otherwise a new texture with a reused name would
    // find the framebuffer of a dead one.
    for (auto& one : framebuffers) {
        if (one.color == color && one.depth == depthName && one.slice == slice && one.level == level) return one.name;
    }
    const TextureOptions& options = texture.Options();
    bool onlyDepth = options.format == TextureFormat::Depth32F;
    GLenum place = onlyDepth ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0;
    Framebuffer made{color, depthName, slice, level, 0};
    glCreateFramebuffers(1, &made.name);
    // Attaches a single side or slice. The other call would attach all of them at once as layers.
    if (options.cube || options.depth > 1)
        glNamedFramebufferTextureLayer(made.name, place, color, level, slice);
    else
        glNamedFramebufferTexture(made.name, place, color, level);
    if (depthName) glNamedFramebufferTexture(made.name, GL_DEPTH_ATTACHMENT, depthName, 0);
    if (onlyDepth) {
        // There is no colour attachment, so OpenGL must not expect one for drawing or reading.
        glNamedFramebufferDrawBuffer(made.name, GL_NONE);
        glNamedFramebufferReadBuffer(made.name, GL_NONE);
    }
    framebuffers.push_back(made);
    return made.name;
}

void GlDevice::SetTarget(const Target& target) {
    // Comes first because it updates the mipmaps of the old target, which is replaced below.
    FinishTarget();
    std::shared_ptr<Texture> texture = Resolve(target);
    // Without a usable texture, the previous target stays in place.
    if (!texture || !NameOf(texture.get())) return;
    // Only the camera's colour image is combined with a depth texture. Other targets are drawn
    // without one, unless they are depth textures themselves.
    const Texture* depth = texture == cameraColor ? cameraDepth.get() : nullptr;
    if (IsWindow(*texture)) context->Show();  // shows the previous image before it is overwritten
    if (uint32_t name = FramebufferFor(*texture, depth, target.slice, target.level); name != state.framebuffer) {
        // The software driver uses separate memory for each unfinished image, keeps its draw commands until that memory
        // is reused, and blocks whenever something reads the image. Finishing each image before the next one starts
        // avoids all that. Only a camera's image can start while the window's is being finished, because nothing reads
        // the window.
        if (shared->software && (state.framebuffer || texture != cameraColor)) {
            glFinish();
            context->Show();
        }
        // CountTriangles starts anew with each image.
        waitingTriangles = 0;
        drawingBegan = false;
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, state.framebuffer = name);
    }
    // Also resets a viewport that was set for the same target before. Each level halves the size,
    // but never below one pixel: a width of 5 at level 3 would be 5 >> 3 = 0 and becomes 1.
    SetViewport(0, 0, std::max(texture->Width() >> target.level, 1), std::max(texture->Height() >> target.level, 1));
    // Shares ownership, so the texture can't disappear while it is the target.
    targetTexture = std::move(texture);
}

// Updates the mipmaps once after all drawing into the target instead of after each draw. Clearing
// the flag makes repeated calls cheap, so everything that ends or reads an image can call this.
void GlDevice::FinishTarget() {
    if (targetTexture && targetDrawn && targetTexture->Options().mipmaps)
        glGenerateTextureMipmap(NameOf(targetTexture.get()));
    targetDrawn = false;
}

void GlDevice::SetViewport(int x, int y, int width, int height) {
    glViewport(x, y, width, height);
}

void GlDevice::ClearTarget(std::optional<Color> color, std::optional<float> depth) {
    if (!targetTexture) SetTarget({});
    targetDrawn = true;
    GLbitfield what = 0;
    if (color) {
        // The colour mask also applies to glClear. A mask left by an earlier pass would keep
        // channels from being cleared.
        if (state.mask != 15) glColorMask(1, 1, 1, 1);
        state.mask = 15;
        glClearColor(color->r, color->g, color->b, color->a);
        what |= GL_COLOR_BUFFER_BIT;
    }
    if (depth) {
        glDepthMask(GL_TRUE);
        // Clearing needs depth writing, which the last pass may have turned off. As UseState never
        // computes -1, the next draw sets its depth state again.
        state.depth = -1;
        // The usual clear depth of 1, the far end, is stored as 0.
        glClearDepth(1 - double(*depth));
        what |= GL_DEPTH_BUFFER_BIT;
    }
    glClear(what);
}

void GlDevice::SetMatrices(const Matrix4& view, const Matrix4& projection) {
    static const ShaderName View = "_View", Projection = "_Projection", ViewProjection = "_ViewProjection",
                            Inverse = "_InverseViewProjection", CameraPosition = "_CameraPosition",
                            DepthParams = "_DepthParams";
    Matrix4 stored = projection;
    for (int column = 0; column < 4; ++column) {
        float& z = stored.m[column * 4 + 2];
        // Turns clip depth from -w … w into w … 0, by replacing row z with (row w - row z) / 2. At
        // the near plane z = -w gives w, which is depth 1 after the division by w; at the far
        // plane z = w gives 0.
        z = (stored.m[column * 4 + 3] - z) / 2;
    }
    Matrix4 viewProjection = stored * view;
    globals.Set(View, view);
    globals.Set(Projection, stored);
    globals.Set(ViewProjection, viewProjection);
    // The qualifier is necessary because the local name `Inverse` hides the function.
    globals.Set(Inverse, Engine::Inverse(viewProjection));
    Vector3 position = Engine::Inverse(view).Position();
    globals.Set(CameraPosition, Vector4{position.x, position.y, position.z, 1});
    // These are the entries that turn a stored depth back into a distance. With a symmetric
    // perspective projection, depth = (m[10] · z + m[14]) / (m[11] · z) for a z in view space. An
    // orthographic projection has m[11] = 0.
    globals.Set(DepthParams, Vector4{stored.m[10], stored.m[14], stored.m[11], 0});
}

// Drawing

namespace {
// A setting with a property is looked up at each draw, so materials can change blending or culling
// without a shader of their own.
int ValueOf(const Shader::Setting& setting, const Material& material) {
    if (setting.property < 0) return setting.value;
    return material.GetInt(ShaderName::FromId(setting.property));
}

/// Rotates normals with an object. Correct for uneven scale, too.
struct NormalMatrix {
    explicit NormalMatrix(const Matrix4& place) {
        const Vector3 x = place.Axis(0), y = place.Axis(1), z = place.Axis(2);
        const float size = std::max(Length(Cross(y, z)), 1e-12f);
        // Cross products of the axes give the inverse transpose up to a factor. For a scale of (2,
        // 1, 1) the columns are (1, 0, 0), (0, 2, 0) and (0, 0, 2), so the normal (1, 1, 0)
        // becomes (1, 2, 0) and stays perpendicular to the stretched surface. Dividing by `size`
        // avoids extreme values, but doesn't give normals a length of 1.
        columns = {Cross(y, z) / size, Cross(z, x) / size, Cross(x, y) / size};
    }
    std::array<Vector3, 3> columns;
};

// The table must have the same order as BlendFactor: 5 is SourceAlpha and gives GL_SRC_ALPHA.
// Materials can contain any number, so it is clamped to the table.
GLenum FactorOf(int factor) {
    static constexpr GLenum Factors[] = {GL_ZERO,
                                         GL_ONE,
                                         GL_DST_COLOR,
                                         GL_SRC_COLOR,
                                         GL_ONE_MINUS_DST_COLOR,
                                         GL_SRC_ALPHA,
                                         GL_ONE_MINUS_SRC_COLOR,
                                         GL_DST_ALPHA,
                                         GL_ONE_MINUS_DST_ALPHA,
                                         GL_SRC_ALPHA_SATURATE,
                                         GL_ONE_MINUS_SRC_ALPHA};
    return Factors[Clamp(factor, 0, 10)];
}
}  // namespace

void GlDevice::UseState(const Material& material, const Shader::Pass& pass) {
    int source = ValueOf(pass.source, material), destination = ValueOf(pass.destination, material);
    // One and Zero simply replace the old colour, so blending can stay off.
    bool blends = pass.blends && !(source == int(BlendFactor::One) && destination == int(BlendFactor::Zero));
    // Packs both factors into one number to compare, where 0 means no blending. SourceAlpha (5)
    // and OneMinusSourceAlpha (10) give 1 + 5 · 16 + 10 = 91.
    if (int wanted = blends ? 1 + source * 16 + destination : 0; wanted != state.blend) {
        state.blend = wanted;
        (blends ? glEnable : glDisable)(GL_BLEND);
        // Accumulates opacity, so that the image of a single object can be blended over others.
        bool adds = destination == int(BlendFactor::One);
        // For opacity, 0.5 drawn over 0.5 gives 0.5 + 0.5 · (1 - 0.5) = 0.75. If the destination
        // factor is One, the pass only adds light and leaves the opacity as it is.
        if (blends)
            glBlendFuncSeparate(FactorOf(source), FactorOf(destination), adds ? GL_ZERO : GL_ONE,
                                adds ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
    }
    if (int cull = ValueOf(pass.cull, material); cull != state.cull) {
        state.cull = cull;
        (cull == int(CullMode::Off) ? glDisable : glEnable)(GL_CULL_FACE);
        if (cull != int(CullMode::Off)) glCullFace(cull == int(CullMode::Front) ? GL_FRONT : GL_BACK);
    }
    int writes = ValueOf(pass.depthWrite, material) != 0;
    // Packs test and writing into one number: LessEqual (1) with writing gives 3.
    if (int wanted = int(pass.depthTest) * 2 + writes; wanted != state.depth) {
        state.depth = wanted;
        // OpenGL writes no depth while the test is disabled, so a pass that always succeeds but
        // writes still needs it enabled.
        bool used = pass.depthTest != DepthTest::Always || writes;
        (used ? glEnable : glDisable)(GL_DEPTH_TEST);
        // Follows the order of DepthTest with the directions swapped, since nearer means greater:
        // LessEqual becomes GL_GEQUAL.
        static constexpr GLenum Tests[] = {GL_ALWAYS, GL_GEQUAL, GL_GREATER, GL_EQUAL, GL_LESS};
        glDepthFunc(Tests[int(pass.depthTest)]);
        glDepthMask(GLboolean(writes));
    }
    if (pass.slopeOffset != state.slopeOffset || pass.stepOffset != state.stepOffset) {
        state.slopeOffset = pass.slopeOffset;
        state.stepOffset = pass.stepOffset;
        (pass.slopeOffset || pass.stepOffset ? glEnable : glDisable)(GL_POLYGON_OFFSET_FILL);
        // Negated for the same reason: a positive offset in the shader must lower the stored depth
        // to move the surface back.
        glPolygonOffset(-pass.slopeOffset, -pass.stepOffset);
    }
    if (pass.colorMask != state.mask) {
        state.mask = pass.colorMask;
        glColorMask(state.mask & 1, state.mask >> 1 & 1, state.mask >> 2 & 1, state.mask >> 3 & 1);
    }
}

bool GlDevice::UseProgram(const Material& material, const Shader& shader, const Block* block, int pass,
                          const Matrix4& place) {
    // The programs are attached to the shader on first use. Find then selects the one for the pass
    // and the keywords of the material and the device. If it returns null, the caller skips the
    // draw.
    if (!shader.compiled) shader.compiled = std::make_shared<GlShader>(shared);
    GlProgram* program =
        static_cast<GlShader&>(*shader.compiled).Find(shader, pass, material.Variant(shader, globalKeywords));
    if (!program) return false;
    if (program->name != state.program) {
        glUseProgram(program->name);
        state.program = program->name;
    }
    program->Apply(material, block, globals);
    // A negative location means that the program doesn't use the value.
    if (program->place >= 0) glProgramUniformMatrix4fv(program->name, program->place, 1, GL_FALSE, place.m);
    if (program->turn >= 0) {
        const NormalMatrix turn(place);
        // Passes nine floats in a row, which relies on Vector3 being exactly three floats.
        glProgramUniformMatrix3fv(program->name, program->turn, 1, GL_FALSE, &turn.columns[0].x);
    }
    BindTextures(*program);
    UseState(material, shader.Passes()[size_t(pass)]);
    return true;
}

void GlDevice::BindTextures(GlProgram& program) {
    for (auto& parameter : program.parameters) {
        // Skips parameters that aren't textures, and units beyond the 32 that are tracked here.
        if (parameter.unit < 0 || parameter.unit >= 32) continue;
        uint32_t name = parameter.texture ? static_cast<const GlTexture&>(*parameter.texture).name : 0;
        bool compares = parameter.type == GL_SAMPLER_2D_SHADOW;
        // A missing 2D texture reads as white, which leaves a colour unchanged when it is
        // multiplied. Other types, such as cubes, get no texture.
        if (!name && parameter.type == GL_SAMPLER_2D) name = NameOf(Texture::White().get());
        if (!name && compares) name = NameOf(noShadow.get());
        if (state.compares[parameter.unit] != compares) {
            state.compares[parameter.unit] = compares;
            // A sampler object overrides the texture's own filter and wrap settings. Sampler 0
            // puts those back in effect, so a unit that last held a shadow map must be reset for
            // ordinary textures.
            glBindSampler(GLuint(parameter.unit), compares ? shadowSampler : 0);
        }
        if (state.textures[parameter.unit] == name) continue;
        state.textures[parameter.unit] = name;
        glBindTextureUnit(GLuint(parameter.unit), name);
    }
}

const GlMesh& GlDevice::Upload(const Mesh& mesh) {
    auto own = dynamic_cast<GlMesh*>(mesh.uploaded.get());
    // The mesh may have been uploaded by another device, whose buffers mean nothing here. It is
    // then uploaded again, as it is whenever its version has changed.
    if (!own || own->shared != shared) {
        mesh.uploaded = std::make_shared<GlMesh>(shared);
        own = static_cast<GlMesh*>(mesh.uploaded.get());
    }
    if (own->version != mesh.Version()) own->Upload(mesh);
    return *own;
}

void GlDevice::Draw(const DrawCall& call) {
    static const Matrix4 Identity;
    if (!call.material) return;
    const Shader& shader = call.shader ? *call.shader : call.material->GetShader();
    // Also catches -1, which FindPass returns for a missing pass, so such a draw does nothing.
    if (call.pass < 0 || call.pass >= int(shader.Passes().size())) return;
    if (!targetTexture) SetTarget({});
    if (!UseProgram(*call.material, shader, call.block, call.pass, call.place ? *call.place : Identity)) return;
    targetDrawn = true;
    ++counting.draws;
    if (!call.mesh) {
        // Without a mesh, the vertex stage computes its vertices from their number. The core
        // profile still demands a vertex array, even if it is empty.
        if (state.array != emptyArray) glBindVertexArray(state.array = emptyArray);
        glDrawArraysInstanced(GL_TRIANGLES, 0, call.count, call.instances);
        CountTriangles(int64_t(call.count) / 3 * call.instances);
        return;
    }
    const GlMesh& mesh = Upload(*call.mesh);
    // A given count draws that many indices from the start of the mesh. With a count of 0, the
    // chosen part is drawn, and a part number out of range is clamped to the nearest existing one.
    Mesh::Part part{0, uint32_t(call.count)};
    if (!call.count) part = call.mesh->PartAt(Clamp(call.part, 0, call.mesh->PartCount() - 1));
    if (!part.indexCount) return;
    if (state.array != mesh.array) glBindVertexArray(state.array = mesh.array);
    // OpenGL expects the start as an offset in bytes, disguised as a pointer: index 300 is at byte
    // 600 with short indices and at 1200 otherwise.
    glDrawElementsInstanced(
        GL_TRIANGLES, GLsizei(part.indexCount), mesh.shortIndices ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
        reinterpret_cast<const void*>(size_t(part.firstIndex) * (mesh.shortIndices ? 2 : 4)), call.instances);
    CountTriangles(int64_t(part.indexCount) / 3 * call.instances);
}

void GlDevice::CountTriangles(int64_t triangles) {
    counting.triangles += triangles;
    // The software driver processes vertices on this thread, and pixels on its own threads after a flush. Flushing
    // early lets both run in parallel. This is done only for a camera's image: others are read soon, which makes the
    // driver block, as described in SetTarget.
    if (!shared->software || targetTexture != cameraColor) return;
    constexpr int64_t EnoughToBegin = 4000, EnoughToGoOn = 8000;
    // The first flush comes sooner, to get the other threads going. With draws of 3000 triangles,
    // the second one flushes at 6000; after that it takes three more, at 9000.
    if ((waitingTriangles += triangles) < (drawingBegan ? EnoughToGoOn : EnoughToBegin)) return;
    glFlush();
    waitingTriangles = 0;
    drawingBegan = true;
}

void GlDevice::Copy(const Target& source, const Target& destination, const Material* material, int pass) {
    static const ShaderName MainTex = "_MainTex";
    std::shared_ptr<Texture> from = Resolve(source), to = Resolve(destination);
    if (!from || !to) return;
    // Without a material, the image is copied and scaled directly and the current target stays as
    // it is. With one, the destination becomes the current target, and later draws go there too.
    if (!material) {
        bool depth = from->Options().format == TextureFormat::Depth32F;
        uint32_t reading = FramebufferFor(*from, nullptr, source.slice, source.level);
        uint32_t drawing = FramebufferFor(*to, nullptr, destination.slice, destination.level);
        // Depth can't be interpolated: OpenGL accepts only GL_NEAREST for it.
        glBlitNamedFramebuffer(reading, drawing, 0, 0, from->Width() >> source.level, from->Height() >> source.level, 0,
                               0, to->Width() >> destination.level, to->Height() >> destination.level,
                               depth ? GL_DEPTH_BUFFER_BIT : GL_COLOR_BUFFER_BIT, depth ? GL_NEAREST : GL_LINEAR);
        // The copy bypasses the current target, so FinishTarget wouldn't update these mipmaps.
        if (to->Options().mipmaps) glGenerateTextureMipmap(NameOf(to.get()));
        return;
    }
    // Has to happen before SetTarget, which may show the window's image and begin a new one.
    FetchFromWindow(*from);
    SetTarget(destination);
    paintBlock.Clear();
    paintBlock.Set(MainTex, from);
    // Draws three vertices without a mesh, so the material's vertex stage must place them to cover
    // the target.
    Draw({nullptr, material, nullptr, &paintBlock, 0, pass, 3});
    // Lets the driver's threads start while the UI is being prepared.
    if (IsWindow(*to)) glFlush();
}

void GlDevice::Paint(const PaintList& list) {
    static const ShaderName MainTex = "_MainTex", TargetSize = "_TargetSize", Glyph = "Glyph";
    if (list.commands.empty() || list.indices.empty()) return;
    if (!paintMaterial) paintMaterial = Material::Create("Interface");
    // Unlike Draw, this doesn't choose a target by itself, so one must have been set before.
    if (!paintMaterial || !targetTexture) return;
    if (!paintArray) {
        glCreateVertexArrays(1, &paintArray);
        glCreateBuffers(1, &paintVertices);
        glCreateBuffers(1, &paintIndices);
        glVertexArrayVertexBuffer(paintArray, 0, paintVertices, 0, sizeof(PaintVertex));
        glVertexArrayElementBuffer(paintArray, paintIndices);
        const struct {
            GLuint place;
            GLint size;
            GLenum type;
            // The places must match the input locations in the shader. Colours are stored as bytes
            // and normalized, so 255 arrives as 1.
            size_t offset;
        } attributes[] = {{0, 2, GL_FLOAT, offsetof(PaintVertex, position)},
                          {2, 2, GL_FLOAT, offsetof(PaintVertex, uv)},
                          {3, 4, GL_UNSIGNED_BYTE, offsetof(PaintVertex, color)}};
        for (auto& a : attributes) {
            glEnableVertexArrayAttrib(paintArray, a.place);
            glVertexArrayAttribFormat(paintArray, a.place, a.size, a.type, a.type == GL_UNSIGNED_BYTE,
                                      GLuint(a.offset));
            glVertexArrayAttribBinding(paintArray, a.place, 0);
        }
    }
    // Replaces the whole storage each time, so the driver can hand out new memory instead of
    // waiting for draws that still use the old content.
    glNamedBufferData(paintVertices, GLsizeiptr(list.vertices.size() * sizeof(PaintVertex)), list.vertices.data(),
                      GL_STREAM_DRAW);
    glNamedBufferData(paintIndices, GLsizeiptr(list.indices.size() * 4), list.indices.data(), GL_STREAM_DRAW);

    int width = targetTexture->Width(), height = targetTexture->Height();
    Matrix4 pixels = Matrix4::Orthographic(0, float(width), 0, float(height), -1, 1);
    glEnable(GL_SCISSOR_TEST);
    for (auto& command : list.commands) {
        // Rounds the edges rather than the size, so adjacent areas neither overlap nor leave a
        // gap: 10.4 to 20.6 covers pixels 10 to 21. Limiting them to the target and skipping empty
        // areas keeps negative sizes from glScissor, which rejects them.
        int left = std::max(Saturate<int>(std::round(command.clip.x)), 0);
        int bottom = std::max(Saturate<int>(std::round(command.clip.y)), 0);
        int right = std::min(Saturate<int>(std::round(command.clip.Right())), width);
        int top = std::min(Saturate<int>(std::round(command.clip.Top())), height);
        if (right <= left || top <= bottom || !command.indexCount) continue;
        glScissor(left, bottom, right - left, top - bottom);

        paintBlock.Clear();
        if (command.texture) {
            // Doesn't own the texture: the caller keeps it alive during this call.
            paintBlock.Set(MainTex,
                           std::shared_ptr<Texture>(std::shared_ptr<void>(), const_cast<Texture*>(command.texture)));
        }
        paintBlock.Set(TargetSize, Vector4{float(width), float(height), 1 / float(width), 1 / float(height)});
        const Material& material = command.material ? *command.material : *paintMaterial;
        // Only the built-in material has a separate pass for glyphs. A command's own material is
        // drawn with its first pass.
        int pass = command.material ? 0 : command.mode == PaintCommand::Mode::Glyph ? material.FindPass(Glyph) : 0;
        // A negative index means that the vertices are in pixels, counted from the lower left
        // corner.
        const Matrix4& place = command.matrix < 0 ? pixels : list.matrices[size_t(command.matrix)];
        if (!UseProgram(material, material.GetShader(), &paintBlock, pass, place)) continue;
        if (state.array != paintArray) glBindVertexArray(state.array = paintArray);
        glDrawElements(GL_TRIANGLES, GLsizei(command.indexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(size_t(command.firstIndex) * 4));
        ++counting.draws;
        counting.triangles += command.indexCount / 3;
    }
    // Must be off again, because it would also restrict later clears and copies.
    glDisable(GL_SCISSOR_TEST);
    targetDrawn = true;
}

// Reading back

namespace {
size_t SliceBytes(const Texture& texture) {
    // Converts before multiplying, because large images exceed an int: 32768 · 32768 · 4 is
    // 4294967296 bytes.
    return size_t(texture.Width()) * size_t(texture.Height()) * size_t(BytesPerPixel(texture.Options().format));
}
}  // namespace

// Waits until the GPU has finished the image, which can be slow; ReadLater avoids that. For a
// cube, `slice` is the side.
std::vector<std::byte> GlDevice::Read(const Texture& texture, int slice) {
    context->MakeCurrent();
    FinishTarget();
    FetchFromWindow(texture);
    std::vector<std::byte> pixels(SliceBytes(texture));
    auto& [stored, channels, type] = GlFormat::Of(texture.Options().format);
    // Rows follow each other without gaps, as SliceBytes assumes. With the default alignment of 4,
    // a row of 5 single-byte pixels would take 8 bytes and overrun the buffer.
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glGetTextureSubImage(NameOf(&texture), 0, 0, 0, slice, texture.Width(), texture.Height(), 1, channels, type,
                         GLsizei(pixels.size()), pixels.data());
    return pixels;
}

// Lets the GPU copy the first slice into a buffer and returns at once. A fence marks the end of
// the copy. BeginFrame checks it in later frames and completes the task, so the task makes no
// progress without new frames; the destructor cancels what is left.
Task<std::vector<std::byte>> GlDevice::ReadLater(const Texture& texture) {
    context->MakeCurrent();
    FinishTarget();
    FetchFromWindow(texture);
    Reading reading{0, nullptr, SliceBytes(texture), {}};
    glCreateBuffers(1, &reading.buffer);
    glNamedBufferStorage(reading.buffer, GLsizeiptr(reading.size), nullptr, GL_MAP_READ_BIT);
    auto& [stored, channels, type] = GlFormat::Of(texture.Options().format);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glBindBuffer(GL_PIXEL_PACK_BUFFER, reading.buffer);
    // While a pack buffer is bound, the last argument is an offset into it, so null means its
    // start.
    glGetTextureSubImage(NameOf(&texture), 0, 0, 0, 0, texture.Width(), texture.Height(), 1, channels, type,
                         GLsizei(reading.size), nullptr);
    // Otherwise Read would pass its memory address as an offset into this buffer.
    glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
    reading.fence = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    readings.push_back(reading);
    return reading.source.GetTask();
}

// Frames

void GlDevice::DeleteUnusedObjects() {
    std::lock_guard guard(shared->lock);
    for (uint32_t texture : shared->deadTextures) {
        std::erase_if(framebuffers, [&](Framebuffer& one) {
            if (one.color != texture && one.depth != texture) return false;
            // OpenGL itself falls back to framebuffer 0 when the bound one is deleted.
            if (one.name == state.framebuffer) state.framebuffer = 0;
            glDeleteFramebuffers(1, &one.name);
            return true;
        });
        // A new texture may get the same name and must then be bound again.
        std::replace(std::begin(state.textures), std::end(state.textures), texture, 0u);
    }
    for (uint32_t array : shared->deadArrays) {
        if (state.array == array) state.array = 0;
    }
    for (uint32_t program : shared->deadPrograms) {
        // OpenGL keeps a deleted program until another one replaces it. Setting 0 makes the next
        // UseProgram bind its program in any case.
        if (state.program == program) state.program = 0;
        glDeleteProgram(program);
    }
    glDeleteTextures(GLsizei(shared->deadTextures.size()), shared->deadTextures.data());
    glDeleteBuffers(GLsizei(shared->deadBuffers.size()), shared->deadBuffers.data());
    glDeleteVertexArrays(GLsizei(shared->deadArrays.size()), shared->deadArrays.data());
    shared->deadTextures.clear();
    shared->deadBuffers.clear();
    shared->deadArrays.clear();
    shared->deadPrograms.clear();
}

void GlDevice::BeginFrame() {
    context->MakeCurrent();
    DeleteUnusedObjects();
    for (size_t i = 0; i < readings.size();) {
        Reading& reading = readings[i];
        auto fence = static_cast<GLsync>(reading.fence);
        // A timeout of 0 only asks and never waits, so unfinished copies are left for the next
        // frame. Each other result, even a failed wait, ends the reading.
        if (glClientWaitSync(fence, 0, 0) == GL_TIMEOUT_EXPIRED) {
            ++i;
            continue;
        }
        std::vector<std::byte> pixels(reading.size);
        glGetNamedBufferSubData(reading.buffer, 0, GLsizeiptr(reading.size), pixels.data());
        glDeleteSync(fence);
        glDeleteBuffers(1, &reading.buffer);
        reading.source.Complete(std::move(pixels));
        // The next reading moves to this index, so `i` stays the same.
        readings.erase(readings.begin() + ptrdiff_t(i));
    }
}

void GlDevice::FinishFrame() {
    FinishTarget();
    if (shared->software) glFlush();
    context->Present(FramebufferFor(*Screen(), nullptr, 0, 0), display.width, display.height);
    // Memory is a running total, unlike the counts of draws and triangles, so it is copied into
    // each frame's numbers.
    counting.textureBytes = shared->textureBytes;
    counting.meshBytes = shared->meshBytes;
    // Publishes the numbers of the finished frame and starts again from zero, so `statistics`
    // never shows a partly counted frame.
    statistics = std::exchange(counting, {});
    AgePool();
}

}  // namespace Engine
