#include "ui/Sample.h"

namespace client {

namespace {

std::map<std::string, Sample>& Known() {
    static std::map<std::string, Sample> known; // filled before the program begins
    return known;
}

} // namespace

Samples::Samples(const std::string& folder, std::vector<Sample> samples) {
    for (Sample& sample : samples) {
        sample.name = folder + "/" + sample.name;
        const std::string name = sample.name;
        if (!Known().emplace(name, std::move(sample)).second) throw std::logic_error("two samples are called " + name);
    }
}

std::vector<const Sample*> Samples::All() { return Find(""); }

std::vector<const Sample*> Samples::Find(std::string_view nameOrFolder) {
    while (nameOrFolder.ends_with('/')) nameOrFolder.remove_suffix(1);
    std::vector<const Sample*> found;
    for (const auto& [name, sample] : Known())
        if (nameOrFolder.empty() || name == nameOrFolder || name.starts_with(fmt::format("{}/", nameOrFolder)) ||
            name.ends_with(fmt::format("/{}", nameOrFolder)))
            found.push_back(&sample);
    return found;
}

} // namespace client
