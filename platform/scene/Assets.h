#pragma once

#include "platform/scene/Component.h"

#include <filesystem>
#include <functional>
#include <map>
#include <optional>

namespace platform {

class Engine;

struct LayoutProblem {
    std::string file;
    int line;
    std::string text;

    std::string ToString() const { return fmt::format("{}:{}: {}", file, line, text); }
};

/// Finds and loads the game's asset files. A path is relative to the asset folder and has no extension, such as
/// "UI/Dialogs/ConfirmDialog".
class Assets {
public:
    Assets();
    static Assets& Get();

    /// Sets the folder that contains the asset files. The default is "assets" beside the program.
    void SetFolder(std::filesystem::path value);
    /// Looks for the file `path` with each of the extensions, such as ".svg", and returns the first that exists.
    /// Returns none if the folder contains no such file.
    std::optional<std::filesystem::path> Find(std::string_view path,
                                              std::initializer_list<const char*> extensions) const;

    /// Declares that the game needs the layout `path`, and that its root element must have the component `root`. Layout
    /// files can then use the name of this component as an element. If the file of the layout is missing, a generated
    /// layout replaces it.
    void Expect(const std::string& path, const ComponentType& root);
    template <class T> void Expect(const std::string& path) { Expect(path, TypeOf<T>()); }

    /// Returns the layout's shared node tree, for reading or copying. It is not part of the scene. Null if there is no
    /// such layout.
    Node* Template(const std::string& path);
    /// Creates a copy in the scene, below the parent or at the root. Null if there is no such layout.
    Node* Create(const std::string& path, Node* parent = nullptr);

    /// Returns the paths of all layouts: those that have a file, and those that were declared with Expect.
    std::vector<std::string> Layouts() const;
    /// Reads all layouts and returns their problems.
    std::vector<LayoutProblem> CheckAll();

private:
    struct LoadedLayout {
        std::shared_ptr<Node> root;
        std::vector<LayoutProblem> problems;
    };
    const LoadedLayout& Load(const std::string& path);

    std::filesystem::path folder;
    std::map<std::string, const ComponentType*> expected;
    std::map<std::string, LoadedLayout> loadedLayouts;
    std::vector<std::string> layoutsBeingRead; // paths being read, outermost first
};

/// Sets the function that returns the value of `@name` in layouts, or none if the name is unknown.
void SetStyleLookup(std::function<std::optional<std::string>(std::string_view name)> find);

/// Reports a problem, such as a missing picture, at the current line of the layout that is being read. Returns false if
/// no layout is being read.
bool ReportLayoutProblem(std::string text);

/// Applies an attribute of a layout to a node. If the function returns false, the value is assigned to the field with
/// the attribute's name instead.
using LayoutAttribute = std::function<bool(Node& node, std::string_view value)>;
void RegisterLayoutAttribute(std::string name, LayoutAttribute apply);

/// Returns a minimal layout that contains everything the component's class requires. It replaces a missing file, and
/// can serve as the start of a new one.
std::string PlainLayoutFor(const ComponentType& type);

/// Returns the node and its descendants as text, one line per node, for tests and debugging.
std::string Dump(const Node& node);
std::string DumpScene();

} // namespace platform
