#pragma once

#include "platform/scene/Component.h"

#include <filesystem>
#include <functional>
#include <map>
#include <optional>

namespace platform {

class Engine;

/// Something wrong in a layout file.
struct LayoutProblem {
    std::string file;
    int line;
    std::string text;

    std::string ToString() const { return fmt::format("{}:{}: {}", file, line, text); }
};

/// The game's packed files, found by their path below the asset folder and without ending: "UI/Dialogs/ConfirmDialog".
class Assets {
public:
    Assets();
    static Assets& Get();

    /// Where the files lie; at first the folder "assets" beside the program.
    void SetFolder(std::filesystem::path value);
    /// The first file with one of the endings (".svg"), if there is any. Paths that lead out of the folder have none.
    std::optional<std::filesystem::path> Find(std::string_view path, std::initializer_list<const char*> endings) const;

    /// Says that the game counts on a layout whose root has such a component, which layouts may name from now on.
    /// Without a file a plain one stands in.
    void Expect(const std::string& path, const ComponentType& root);
    template <class T> void Expect(const std::string& path) { Expect(path, TypeOf<T>()); }

    /// The shared tree, which is not live: to read, or to copy. Null when there is no such layout.
    Node* Template(const std::string& path);
    /// A live copy, below the parent or at the root of the scene. Null when there is no such layout.
    Node* Create(const std::string& path, Node* parent = nullptr);

    /// The paths of all layouts that there are or should be.
    std::vector<std::string> Layouts() const;
    /// Reads them all and tells what is wrong.
    std::vector<LayoutProblem> CheckAll();

private:
    struct Loaded {
        std::shared_ptr<Node> root;
        std::vector<LayoutProblem> problems;
    };
    const Loaded& Load(const std::string& path);

    std::filesystem::path folder;
    std::map<std::string, const ComponentType*> expected;
    std::map<std::string, Loaded> loaded;
    std::vector<std::string> loading; // what is being read, outermost first
};

/// What `@name` stands for in layouts; none for an unknown name.
void SetStyleValues(std::function<std::optional<std::string>(std::string_view name)> find);

/// For values that name something which may be missing or broken, such as a picture: adds that to the problems of the
/// layout that is being read, at its line. False when none is.
bool ReportLayoutProblem(std::string text);

/// An attribute with a meaning of its own. Answers false to leave the attribute to the fields of that name.
using LayoutAttribute = std::function<bool(Node& node, std::string_view value)>;
void RegisterLayoutAttribute(std::string name, LayoutAttribute apply);

/// A plain layout with everything that the class asks for: to begin a new file with, and to stand in for a missing one.
std::string PlainLayoutFor(const ComponentType& type);

/// The live tree as text, a line per node: for tests and for looking around.
std::string Dump(const Node& node);
std::string DumpScene();

} // namespace platform
