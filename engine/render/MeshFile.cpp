/*
 * Turns the text of an .obj file into a Mesh. Load feeds each line to the reader, which collects
 * places, texture coordinates and normals, joins them into vertices as faces name them, and starts
 * ranges at material changes. Finish must come last: it tidies the ranges and fills in normals. A
 * mistake is thrown as a runtime_error where it is found, and Load turns it into the error text
 * and null.
 */
#include "engine/render/Mesh.h"

#include <fstream>
#include <map>
#include <sstream>

namespace Engine {

namespace {

// Reads an .obj file line by line. Its space is a mirror image of the game's.
class ObjReader {
public:
    void Read(const std::string& line) {
        std::istringstream words(line);
        std::string kind;
        words >> kind;
        if (kind == "v") {
            const glm::vec3 place = Numbers<glm::vec3>(words);
            _places.emplace_back(-place.x, place.y, place.z);
        } else if (kind == "vn") {
            const glm::vec3 normal = Numbers<glm::vec3>(words);
            _normals.emplace_back(-normal.x, normal.y, normal.z);
        } else if (kind == "vt") {
            const glm::vec2 uv = Numbers<glm::vec2>(words);
            _uvs.emplace_back(uv.x, 1 - uv.y);
        } else if (kind == "f") {
            ReadFace(words);
        } else if (kind == "usemtl" && mesh.triangles.size() > LastRange()) {
            // The material's name is not kept. Several usemtl lines with no face between them
            // start one range at most.
            mesh.rangeStarts.push_back(uint32_t(mesh.triangles.size()));
        }
    }
    void Finish() {
        if (mesh.triangles.empty()) throw std::runtime_error("no triangles");
        // A usemtl after the last face has left an empty range at the end.
        if (!mesh.rangeStarts.empty() && mesh.rangeStarts.back() == mesh.triangles.size())
            mesh.rangeStarts.pop_back();
        if (_normals.empty()) mesh.RecalculateNormals();
        // ReadFace gave every vertex a zero uv, which says nothing when the file has none.
        if (_uvs.empty()) mesh.uv.clear();
    }

    Mesh mesh;

private:
    using Corner = std::array<size_t, 3>;  // place, texture and normal; 0 for none

    template <class T>
    static T Numbers(std::istream& words) {
        T numbers{0};
        for (int i = 0; i < T::length(); ++i)
            if (!(words >> numbers[i])) throw std::runtime_error("a number is missing");
        return numbers;
    }
    size_t LastRange() const { return mesh.rangeStarts.empty() ? 0 : mesh.rangeStarts.back(); }

    // Like 3/1/2, 3//2 or -1, which is the latest.
    Corner ReadCorner(const std::string& word) const {
        const size_t counts[] = {_places.size(), _uvs.size(), _normals.size()};
        Corner corner{};
        std::istringstream parts(word);
        std::string part;
        for (size_t i = 0; i < 3 && std::getline(parts, part, '/'); ++i) {
            if (part.empty()) continue;
            const long number = std::strtol(part.c_str(), nullptr, 10);
            // With 8 places, -1 becomes 8 - 1 + 1 = 8. A part that is no number gives 0 and is
            // refused below.
            corner[i] = size_t(number < 0 ? long(counts[i]) + number + 1 : number);
            if (corner[i] < 1 || corner[i] > counts[i]) throw std::runtime_error("no such corner: " + word);
        }
        if (!corner[0]) throw std::runtime_error("no such corner: " + word);
        return corner;
    }

    void ReadFace(std::istream& words) {
        std::vector<uint32_t> face;
        for (std::string word; words >> word;) {
            const Corner corner = ReadCorner(word);
            // Corners equal in all three indices share a vertex; another normal or uv makes a new
            // one.
            const auto [vertex, isNew] = _corners.try_emplace(corner, uint32_t(mesh.vertices.size()));
            if (isNew) {
                mesh.vertices.push_back(_places[corner[0] - 1]);
                mesh.uv.push_back(corner[1] ? _uvs[corner[1] - 1] : glm::vec2(0));
                mesh.normals.push_back(corner[2] ? _normals[corner[2] - 1] : glm::vec3(0, 1, 0));
            }
            face.push_back(vertex->second);
        }
        // A fan round the first corner: four corners give 0 2 1 and 0 3 2. The order is reversed
        // because .obj fronts run counterclockwise.
        for (size_t i = 2; i < face.size(); ++i)
            mesh.triangles.insert(mesh.triangles.end(), {face[0], face[i], face[i - 1]});
    }

    std::vector<glm::vec3> _places, _normals;
    std::vector<glm::vec2> _uvs;
    std::map<Corner, uint32_t> _corners;
};

}  // namespace

std::shared_ptr<Mesh> Mesh::Load(const std::filesystem::path& file, std::string& error) {
    std::ifstream lines(file);
    ObjReader reader;
    int number = 0;
    try {
        for (std::string line; std::getline(lines, line); reader.Read(line)) ++number;
        reader.Finish();
        return std::make_shared<Mesh>(std::move(reader.mesh));
    } catch (const std::runtime_error& mistake) {
        error = "line " + std::to_string(number) + ": " + mistake.what();
        return nullptr;
    }
}

}  // namespace Engine
