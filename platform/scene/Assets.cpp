#include "platform/scene/Assets.h"

#include "platform/core/Files.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/scene/LayoutCache.h"
#include "platform/scene/LayoutReader.h"
#include "platform/scene/PreloadLayouts.h"

namespace platform {

namespace {

constexpr std::string_view looksFolder = "UI/Looks/";

/// Whether an XML text is a layout. The first element of a layout begins with a capital letter, unlike that of clip and
/// style files. Invalid XML counts as a layout.
bool IsLayout(const std::string& text) {
    pugi::xml_document document;
    return !document.load_buffer(text.data(), text.size()) || std::isupper(*document.document_element().name());
}

/// Returns the asset path of a file if it is a layout.
std::optional<std::string> LayoutPath(const std::filesystem::path& file, const std::filesystem::path& folder) {
    if (file.extension() != ".xml" || !IsLayout(ReadFile(file).value_or(""))) return {};
    return file.lexically_relative(folder).replace_extension().generic_string();
}

struct PreloadProgress {
    std::size_t count = 0;
};

bool areLayoutsCached = false;

bool HasComponent(const Node& node, const ComponentType& type) {
    return std::ranges::any_of(node.Components(), [&](const Component* one) { return &one->Type() == &type; });
}

} // namespace

void CacheLayouts() { areLayoutsCached = true; }

void PreloadLayouts(Seconds time) {
    using Files = std::filesystem::recursive_directory_iterator;
    // Errors are ignored: if the folder is missing, there are no layouts to load.
    static std::error_code error;
    static Files remainingFiles(AssetsFolder(), error);
    static std::vector<std::string> layouts;
    std::size_t& preloadedCount = Engine::Get().Part<PreloadProgress>().count;
    const auto now = &std::chrono::steady_clock::now;
    for (const auto start = now(); now() - start < time;)
        if (preloadedCount < layouts.size()) {
            Assets::Get().Template(layouts[preloadedCount++]);
        } else if (remainingFiles != Files()) {
            if (auto path = LayoutPath(remainingFiles->path(), AssetsFolder())) layouts.push_back(std::move(*path));
            remainingFiles.increment(error);
        } else {
            return;
        }
}

Assets::Assets() : folder(AssetsFolder()) {}
Assets& Assets::Get() { return Engine::Get().Part<Assets>(); }

void Assets::SetFolder(std::filesystem::path value) {
    folder = std::move(value);
    loadedLayouts.clear();
}

std::optional<std::filesystem::path> Assets::Find(std::string_view path,
                                                  std::initializer_list<const char*> extensions) const {
    static std::unordered_map<std::string, std::filesystem::path> cachedPaths;
    const bool isCached = folder == AssetsFolder(); // tests use other folders, whose files may change
    for (const char* extension : extensions) {
        const std::string name = std::string(path) + extension;
        if (isCached)
            if (const auto found = cachedPaths.find(name); found != cachedPaths.end()) return found->second;
        const auto file = PathInside(folder, name);
        if (!file || !std::filesystem::is_regular_file(*file)) continue;
        if (isCached) cachedPaths.emplace(name, *file);
        return file;
    }
    return {};
}

void Assets::Expect(const std::string& path, const ComponentType& root) {
    expected[path] = &root;
    if (!FindComponentType(root.name)) RegisterComponent(root.name, root);
}

Node* Assets::Template(const std::string& path) { return Load(path).root.get(); }

Node* Assets::Create(const std::string& path, Node* parent) {
    const Node* original = Template(path);
    return original ? &Copy(*original, parent) : nullptr;
}

const Assets::LoadedLayout& Assets::Load(const std::string& path) {
    if (const auto found = loadedLayouts.find(path); found != loadedLayouts.end()) return found->second;
    struct Cache {
        decltype(expected) expected;
        decltype(loadedLayouts) layouts;
    };
    // The cache is never destroyed. Its nodes need other static objects, which would be destroyed earlier.
    static Cache& cache = *new Cache;
    // Caches only the layouts of the game's own folder. Tests use other folders, whose files may change between two
    // engines.
    const bool isCached = areLayoutsCached && folder == AssetsFolder();
    if (isCached && loadedLayouts.empty() && layoutsBeingRead.empty()) {
        if (cache.expected != expected) cache = {expected, {}};
        loadedLayouts = cache.layouts;
        if (const auto found = loadedLayouts.find(path); found != loadedLayouts.end()) return found->second;
    }
    static const LoadedLayout emptyLayout;
    const auto file = Find(path, {".xml"});
    const auto expectedRoot = expected.find(path);
    const bool isPicture = !file && expectedRoot == expected.end() && Find(path, {".svg", ".png", ".jpg"});
    if (!file && expectedRoot == expected.end() && !isPicture)
        return loadedLayouts[path]; // caches that the file is missing
    // A layout file can contain an element with the layout's own name. This element means the component class;
    // otherwise the layout would include itself.
    if (std::ranges::find(layoutsBeingRead, path) != layoutsBeingRead.end()) return emptyLayout;

    layoutsBeingRead.push_back(path);
    const auto read = [this](const std::string& name, const std::string& text) {
        LayoutReader reader(
            name, [this](const std::string& look) { return Load(std::string(looksFolder) + look).root.get(); },
            [this](const std::string& asset) { return Load(asset).root.get(); });
        LoadedLayout result{reader.Read(text), {}};
        result.problems = std::move(reader.problems);
        return result;
    };
    LoadedLayout result;
    if (file) result = read(path + ".xml", ReadFile(*file).value_or(""));
    if (isPicture) result = read(path, fmt::format("<Image sprite=\"{}\" keepAspect=\"true\"/>", path));
    if (!result.root) {
        const std::string plain = expectedRoot != expected.end() ? PlainLayoutFor(*expectedRoot->second)
                                                                 : fmt::format("<Text text=\"{}\"/>", path);
        LoadedLayout plainLayout = read(path + " (plain)", plain);
        result.root = std::move(plainLayout.root);
        std::ranges::move(plainLayout.problems, std::back_inserter(result.problems));
    }
    layoutsBeingRead.pop_back();
    for (const LayoutProblem& problem : result.problems) logger.Error("{}", problem.ToString());
    if (isCached && cache.expected.size() == expected.size()) cache.layouts[path] = result;
    return loadedLayouts[path] = std::move(result);
}

std::vector<std::string> Assets::Layouts() const {
    std::set<std::string> paths;
    for (const auto& [path, type] : expected) paths.insert(path);
    if (std::filesystem::is_directory(folder))
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (auto path = LayoutPath(entry.path(), folder)) paths.insert(std::move(*path));
    return {paths.begin(), paths.end()};
}

std::vector<LayoutProblem> Assets::CheckAll() {
    std::vector<LayoutProblem> problems;
    for (const std::string& path : Layouts()) {
        const LoadedLayout& layout = Load(path);
        std::ranges::copy(layout.problems, std::back_inserter(problems));
        const auto expectedRoot = expected.find(path);
        if (expectedRoot != expected.end() && layout.root && !HasComponent(*layout.root, *expectedRoot->second))
            problems.push_back(
                {path + ".xml", 1, fmt::format("the root element is not a {}", expectedRoot->second->name)});
    }
    return problems;
}

} // namespace platform
