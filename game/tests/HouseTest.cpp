/*
 * Reads the source tree and the content as plain files and fails when they break the rules of the
 * house. The include tests gather folder names in their order and let Upward report each include
 * that points to a later or unlisted one; the others parse the content and compare its texts.
 * Paths are relative, so the tests have to run from the top of the tree.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>

namespace {

using Names = std::vector<std::string>;

// The rooms of the large folders, from the ground up.
const std::map<std::string, Names> kRooms{
    {"engine/",
     {"core", "text", "data", "device", "net", "audio", "render", "paint", "video", "motion", "physics",
      "ui"}},
    {"world/", {"scene", "safety", "camera", "looks", "effects", "objects", "parkplay", "hud", "mapview"}},
    {"settlement/",
     {"board", "scene", "council", "harvest", "map", "roads", "grow", "construction", "screen", "focus",
      "workshop", "demo"}}};

// What stands between the two marks, for each line that has both.
Names Between(std::string_view before, char after, const std::filesystem::path& path) {
    // Takes the first mark of a line only; a file that can't be opened gives an empty list. With
    // the mark for world/ and a slash after it, an include of world/camera/Lens.h gives camera,
    // while world/Lens.h gives nothing.
    Names found;
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        const size_t mark = line.find(before);
        if (mark == std::string::npos) continue;
        const std::string rest = line.substr(mark + before.size());
        if (rest.find(after) != std::string::npos) found.push_back(rest.substr(0, rest.find(after)));
    }
    return found;
}

// The includes that reach above the floor of their file.
Names Upward(const std::string& house, const Names& floors) {
    Names upward;
    for (auto next = floors.begin(); next != floors.end();) {
        // The step forward happens here, so the range up to next holds this floor and those below
        // it. What isn't found there counts as upward, even a name that is in no list.
        const std::filesystem::path floor = house + *next++;
        // The directory iterator would throw on a missing folder.
        if (!exists(floor)) continue;
        for (const auto& file : std::filesystem::recursive_directory_iterator(floor)) {
            if (!file.is_regular_file() || file.path().parent_path().filename() == "tests") continue;
            for (const std::string& included : Between("#include \"" + house, '/', file))
                if (std::find(floors.begin(), next, included) == next)
                    upward.push_back(file.path().string() + ": " + house + included);
        }
    }
    return upward;
}

TEST(HouseTest, FoldersIncludeOnlyWhatStandsBeforeThem) {
    Names folders{"protocol", "engine"};
    for (const std::string& folder : Between("orvex_folder(", ' ', "CMakeLists.txt"))
        folders.push_back(folder);
    // Goes in just before standins, so only standins and what follows may include it.
    folders.insert(std::ranges::find(folders, "standins"), "browser");
    // Should the lines in the build file change their form, the list would be nearly empty and the
    // check below would pass without looking at much.
    EXPECT_THAT(folders, testing::IsSupersetOf({"runtime", "app", "game", "standins"}));
    EXPECT_THAT(Upward("", folders), testing::IsEmpty());
}

TEST(HouseTest, RoomsIncludeOnlyWhatStandsBeforeThem) {
    for (const auto& [folder, rooms] : kRooms) {
        EXPECT_THAT(Upward(folder, rooms), testing::IsEmpty());
        // Upward sees only listed rooms, so a new folder must fail here until it gets its place in
        // kRooms.
        for (const auto& room : std::filesystem::directory_iterator(folder)) {
            const std::string name = room.path().filename();
            EXPECT_TRUE(!room.is_directory() || name == "tests" || std::ranges::count(rooms, name)) << name;
        }
    }
}

// Lines that several people add at its end can lose their comma.
TEST(HouseTest, ContentCanBeRead) {
    for (const auto& file : std::filesystem::recursive_directory_iterator("content"))
        if (file.path().extension() == ".json") {
            // The second argument lets comments pass.
            EXPECT_TRUE(nlohmann::json::accept(std::ifstream(file.path()), true)) << file.path();
        }
}

// The server names things in English; its lines are keys like all others.
TEST(HouseTest, WhatTheServerNamesIsTranslated) {
    const auto german = nlohmann::json::parse(std::ifstream("content/texts/German.json"));
    for (const char* file : {"seasons", "quests", "store"}) {
        const Names titles = Between(
            "title: \"", '"', std::filesystem::path("content/server") / (file + std::string(".textproto")));
        // A missing or renamed file gives no titles, and the loop would then check nothing.
        EXPECT_FALSE(titles.empty()) << file;
        for (const std::string& title : titles) EXPECT_TRUE(german.contains(title)) << title;
    }
}

}  // namespace
