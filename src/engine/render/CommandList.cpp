/*
 * Records drawing commands as values and replays them later on a graphics device. The recording
 * methods copy matrices and blocks into side arrays and keep only indices in the commands, so
 * callers may change their originals afterwards. GraphicsDevice::Run then visits the commands in
 * the order of recording and looks the indices up; it leaves the list unchanged, so a list can run
 * again. Clear resets counters instead of shrinking the command and block vectors, so only the
 * entries below commandCount and blockCount are valid.
 */
#include "engine/render/CommandList.h"

#include "engine/render/GraphicsDevice.h"
#include "engine/render/Renderer.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
// Holds only the lists that nobody is using; a list that was taken belongs to its pointer until
// PutBack returns it.
struct CommandPool {
    std::vector<std::unique_ptr<CommandList>> idle;
};
WorldLocal<CommandPool> pool;
}  // namespace

// Creates a list only if none is idle, so the pool grows to the largest number in use at once. The
// name is replaced here because Clear keeps the old one.
std::unique_ptr<CommandList, CommandList::PutBack> CommandList::Take(std::string_view name) {
    auto& idle = pool->idle;
    if (idle.empty()) idle.push_back(std::make_unique<CommandList>());
    CommandList* list = idle.back().release();
    idle.pop_back();
    list->name = name;
    return std::unique_ptr<CommandList, PutBack>(list);
}

// Clears before storing, so that an idle list doesn't keep textures, meshes or materials alive.
void CommandList::PutBack::operator()(CommandList* list) const {
    list->Clear();
    pool->idle.emplace_back(list);
}

void CommandList::Clear() {
    // Overwrites the commands to release what they refer to, but keeps the vectors' memory.
    for (size_t i = 0; i < commandCount; ++i) commands[i] = DropTransient{""};
    // NextBlock hands out used slots as they are, so values left here would reappear in a later
    // SetGlobal.
    for (size_t i = 0; i < blockCount; ++i) blocks[i].Clear();
    commandCount = blockCount = 0;
    matrices.clear();
}

// Reuses slots from earlier fills before the vector grows. After five commands and a Clear, the
// next five overwrite the old slots and the sixth is appended.
void CommandList::Add(Command command) {
    if (commandCount < commands.size())
        commands[commandCount] = std::move(command);
    else
        commands.push_back(std::move(command));
    ++commandCount;
}

// The reference is valid only until the next call, which may move the vector's contents.
Block& CommandList::NextBlock() {
    if (blockCount == blocks.size()) blocks.emplace_back();
    return blocks[blockCount++];
}

// Returns -1 for a null or empty block, which Run turns back into a null pointer.
int CommandList::KeepBlock(const Block* block) {
    if (!block || block->Empty()) return -1;
    NextBlock() = *block;
    return int(blockCount) - 1;
}

// Returns an index rather than a pointer, because the vector may move its contents as it grows.
size_t CommandList::KeepMatrix(const Matrix4& matrix) {
    matrices.push_back(matrix);
    return matrices.size() - 1;
}

void CommandList::SetTarget(Target target) {
    Add(ChangeTarget{std::move(target)});
}
void CommandList::SetViewport(int x, int y, int width, int height) {
    Add(ChangeViewport{x, y, width, height});
}
void CommandList::ClearTarget(std::optional<Color> color, std::optional<float> depth) {
    Add(ClearPixels{color, depth});
}
// The two matrices must be stored one right after the other, since Run reads the projection at
// first + 1.
void CommandList::SetMatrices(const Matrix4& view, const Matrix4& projection) {
    size_t first = KeepMatrix(view);
    KeepMatrix(projection);
    Add(ChangeMatrices{first});
}
void CommandList::Blit(Target source, Target destination, std::shared_ptr<const Material> material, int pass) {
    Add(Copy{std::move(source), std::move(destination), std::move(material), pass});
}
void CommandList::Draw(Renderer& renderer, std::shared_ptr<const Material> material, int part, int pass) {
    if (material) Add(DrawObject{&renderer, std::move(material), part, pass});
}
void CommandList::Draw(std::shared_ptr<const Mesh> mesh, const Matrix4& place, std::shared_ptr<const Material> material,
                       int part, int pass, const Block* block) {
    // Checked before anything is stored, so a skipped draw leaves no unused matrix or block
    // behind.
    if (!mesh || !material) return;
    size_t matrix = KeepMatrix(place);
    Add(DrawMesh{std::move(mesh), std::move(material), matrix, part, pass, KeepBlock(block)});
}
void CommandList::DrawProcedural(const Matrix4& place, std::shared_ptr<const Material> material, int pass, int vertices,
                                 int instances, const Block* block) {
    // A null mesh is valid here, unlike in Draw: it means that there are no indices.
    DrawProcedural(nullptr, place, std::move(material), pass, vertices, instances, block);
}
void CommandList::DrawProcedural(std::shared_ptr<const Mesh> indices, const Matrix4& place,
                                 std::shared_ptr<const Material> material, int pass, int count, int instances,
                                 const Block* block) {
    // A count of 0 must not be recorded, because in DrawMesh it marks an ordinary mesh.
    if (!material || count <= 0 || instances <= 0) return;
    size_t matrix = KeepMatrix(place);
    Add(DrawMesh{std::move(indices), std::move(material), matrix, 0, pass, KeepBlock(block), count, instances});
}

void CommandList::Run() const {
    GraphicsDevice::Current().Run(*this);
}

namespace {
// Joins several lambdas into one object with an overload for each command type, from which
// std::visit picks the matching one. A new type in Command therefore needs a lambda in Run, or the
// code doesn't compile.
template <class... Actions>
struct Overloaded : Actions... {
    using Actions::operator()...;
};
template <class... Actions>
Overloaded(Actions...) -> Overloaded<Actions...>;
}  // namespace

void GraphicsDevice::Run(const CommandList& list) {
    if (!Draws() || !list.commandCount) return;
    TakeThread();
    auto run = Overloaded{
        [&](const CommandList::ChangeTarget& command) { SetTarget(command.target); },
        [&](const CommandList::ChangeViewport& command) {
            SetViewport(command.x, command.y, command.width, command.height);
        },
        [&](const CommandList::ClearPixels& command) { ClearTarget(command.color, command.depth); },
        [&](const CommandList::ChangeMatrices& command) {
            SetMatrices(list.matrices[command.first], list.matrices[command.first + 1]);
        },
        [&](const CommandList::SetGlobals& command) { globals.Merge(list.blocks[command.block]); },
        [&](const CommandList::SetTransientGlobal& command) {
            // The transient name is resolved when this command runs, not when it was recorded.
            globals.Set(command.name, Resolve(Target(command.transient)));
        },
        [&](const CommandList::TakeTransient& command) { GetTransient(command.name, command.options); },
        [&](const CommandList::DropTransient& command) { ReleaseTransient(command.name); },
        [&](const CommandList::Copy& command) {
            Copy(command.source, command.destination, command.material.get(), command.pass);
        },
        [&](const CommandList::DrawObject& command) {
            // The renderer is looked up only now, and may be gone or have no mesh. The return then
            // leaves just this lambda, and the following commands still run. Its position and
            // block are likewise those of this moment.
            Renderer* renderer = command.renderer.Get();
            const Mesh* mesh = renderer ? renderer->GetMesh() : nullptr;
            if (!mesh) return;
            Draw({mesh, command.material.get(), &renderer->Place(), &renderer->GetBlock(), command.part, command.pass});
        },
        [&](const CommandList::DrawMesh& command) {
            const Block* block = command.block < 0 ? nullptr : &list.blocks[size_t(command.block)];
            Draw({command.mesh.get(), command.material.get(), &list.matrices[command.matrix], block, command.part,
                  command.pass, command.count, command.instances});
        }};
    // Stops at commandCount, not at the vector's size: the slots behind it hold the DropTransient
    // fillers from Clear, which mustn't run.
    for (size_t i = 0; i < list.commandCount; ++i) std::visit(run, list.commands[i]);
}

}  // namespace Engine
