/*
 * Bakes the yard into one textured mesh and photographs that mesh from the poses it is given. Take
 * builds it on first use and again when the number of things changes. Build cuts the solids into
 * faces, Develop paints and lights them on several threads into one image, and Add turns the same
 * faces into triangles. Painting and mesh both go through Face::Along and Face::At, which keeps
 * the texture in its place on the solids. Detail, reflections and haze belong to the eye of that
 * build; later pictures only move the camera.
 */
#include "standins/ar/YardCamera.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <atomic>
#include <deque>
#include <future>
#include <thread>

#include "engine/core/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/GpuHandle.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "engine/render/Texture.h"

namespace Orvex::StandIns {

using namespace Engine;
using Thing = Yard::Thing;
using glm::ivec2;
using glm::vec2;
using glm::vec3;

namespace {

// Develop repeats the edge colours in this rim and Add keeps its texture coordinates inside it, so
// that filtering does not pick up the neighbouring face.
constexpr int kRim = 4;  // around each face in the texture
// kSky is also the mark by which Face::IsSky knows the sky, so no other thing may have that half
// width. The far plane must stay beyond it by more than kWalk.
constexpr float kNear = 0.1f, kFar = 500, kSky = 400;
constexpr float kWalk = 4;  // how far the eye goes from its place

// How far apart the points of its texture seem to the eye, in radians.
float Grain(const Thing& thing) {
    switch (thing.skin) {
        case Thing::Leaves:
            return 0.0035f;
        case Thing::Print:
            return 0.0007f;
        case Thing::Planks:
        case Thing::Bricks:
            return 0.0012f;
        default:
            return 0.0022f;
    }
}

// One of six: balls and tubes are boxes, blown up.
struct Face {
    Face(const Thing& thing, int axis, float side, const vec3& eye) : thing(&thing), axis(axis), side(side) {
        across = (axis + 1) % 3, up = (axis + 2) % 3;
        if ((side < 0) != IsSky()) std::swap(across, up);  // the sky is seen from inside
        const vec3 from = Turned(eye - thing.center, 1);
        // The distance from the eye to the solid's box, zero inside it. The added half metre keeps
        // the divisions below finite there. The sky's larger value makes its spacing nearly even.
        const float far = IsSky() ? 3 * kSky : glm::length(glm::max(glm::abs(from) - thing.half, 0.f)) + 0.5f;
        reach = glm::length(glm::abs(from) + thing.half);
        // A box's side shows only to an eye beyond its plane, so it goes when the eye is more than
        // kWalk behind. With the plane at 0.1, an eye at -3 keeps it, as -3 is not below -3.9, and
        // one at -5 drops it. Height gets no such allowance.
        isHidden = thing.form == Thing::Box && from[axis] * side < thing.half[axis] - (axis == 1 ? 0 : kWalk);
        for (int i = 0; i < 2; ++i) {
            const int along = i ? up : across;
            const float half = thing.half[along], middle = thing.form == Thing::Box ? from[along] : 0;
            // Along turns the last two back into -1 and 1, the face's edges; equal steps between
            // them cover roughly equal angles. With half 2, middle 0 and far 2.5 they are about
            // -0.733 and 0.733, so a grain of 0.0022 gives 666 points, or 674 with both rims.
            spread[i] = {middle / half, far / half, std::asinh((-half - middle) / far),
                         std::asinh((half - middle) / far)};
            const float wide = spread[i].w - spread[i].z;
            size[i] = std::max(int(wide / Grain(thing)), 2) + 2 * kRim;
            // Inside a cell the texture runs evenly while the painted places follow sinh, so a box
            // needs a cut about every 0.1 to keep both together. Balls and tubes need cells to
            // look round.
            cells[i] = thing.form == Thing::Box ? 1 + int(wide * 10) : 10;
        }
    }
    bool IsSky() const { return thing->half.x == kSky; }
    vec3 Turned(const vec3& p, float way) const {
        const float sine = thing->turn.y * way;
        return {thing->turn.x * p.x - sine * p.z, p.y, sine * p.x + thing->turn.x * p.z};
    }
    // Finer where the eye is near.
    float Along(int i, float share) const {
        const glm::vec4& s = spread[i];
        return s.x + s.y * std::sinh(glm::mix(s.z, s.w, share));
    }
    // The place and the normal there.
    std::pair<vec3, vec3> At(float x, float y) const {
        vec3 p(side), n(0);
        p[across] = x;
        p[up] = y;
        n[axis] = side;
        // The cube's point moves onto the unit sphere and is stretched by half on return. Normals
        // follow the inverse of that stretch, hence the division.
        if (thing->form == Thing::Ball) {
            p = glm::normalize(p);
            n = glm::normalize(p / thing->half);
        } else if (thing->form == Thing::Tube) {
            const float round = std::max(std::abs(p.x), std::abs(p.z)) / std::hypot(p.x, p.z);
            p = {p.x * round, p.y, p.z * round};
            if (axis != 1) n = glm::normalize(vec3(p.x, 0, p.z) / thing->half);
        }
        return {thing->center + Turned(p * thing->half, -1), Turned(n, -1)};
    }

    const Thing* thing;
    int axis, across, up;
    float side;
    float reach;          // its thing's far end from the eye
    bool isHidden;        // from everywhere that the eye may go
    glm::vec4 spread[2];  // along both sides: middle, scale, first and last
    ivec2 size, cells, corner{0};
};

// The share that three neighbours have of what lies between them.
vec3 Between(float at) { return {0.5f * (1 - at) * (1 - at), 0.5f + at - at * at, 0.5f * at * at}; }

void Develop(const Face& face, int first, int end, const Yard& yard, const vec3& eye, Image& image) {
    // Light is soft: every third point is enough.
    constexpr int kStep = 3;
    // Starts kStep points before the face and runs past its end, so that the light has neighbours
    // on both sides. Point x is therefore at columns[x + kStep].
    std::vector<float> columns;
    const auto along = [&](int i, int at) {
        // The half reaches the middle of a point, and the clamp fills the rim: of 674 points, 0 to
        // 3 get share 0 and point 4 gets 0.5 / 666.
        return face.Along(i,
                          glm::clamp((float(at - kRim) + 0.5f) / float(face.size[i] - 2 * kRim), 0.f, 1.f));
    };
    for (int x = -kStep; x < face.size.x + 2 * kStep; ++x) columns.push_back(along(0, x));
    const size_t lights = size_t(face.size.x / kStep) + 3;
    const auto light = [&](int row) {
        std::vector<vec3> line;
        for (size_t i = 0; i < lights; ++i) {
            const auto [point, normal] =
                face.At(columns[i * kStep + kStep / 2], along(1, row * kStep + kStep / 2));
            line.push_back(yard.Light(point, normal));
        }
        return line;
    };
    // A sliding window of three rows of light: the step before the current one, its own and the
    // next. A band starts by making all three, then makes one for each that it drops.
    std::deque<std::vector<vec3>> rows;
    std::vector<vec3> lit(lights);
    for (int y = first; y < end; ++y) {
        const float high = along(1, y);
        if (!face.IsSky()) {
            for (int row = y / kStep + int(rows.size()) - 1; rows.size() < 3; ++row)
                rows.push_back(light(row));
            // The weights add up to 1 and join without a seam from step to step. A third of the
            // way through they are about 0.22, 0.72 and 0.06.
            const vec3 share = Between(float(y % kStep) / kStep);
            for (size_t i = 0; i < lights; ++i)
                lit[i] = share.x * rows[0][i] + share.y * rows[1][i] + share.z * rows[2][i];
            if (y % kStep == kStep - 1) rows.pop_front();
        }
        for (int x = 0; x < face.size.x; ++x) {
            const auto [point, normal] = face.At(columns[size_t(x + kStep)], high);
            const vec3 way = point - eye;
            const float far = glm::length(way);
            vec3 color;
            if (face.IsSky()) {
                color = yard.Sky(way / far);
            } else {
                color = yard.Paint(*face.thing, point, normal);
                if (face.thing->skin == Thing::Glass)
                    color = glm::mix(color, yard.Sky(glm::reflect(way / far, normal)) * 0.8f, 0.45f);
                const vec3 share = Between(float(x % kStep) / kStep), *near = &lit[size_t(x / kStep)];
                color *= share.x * near[0] + share.y * near[1] + share.z * near[2];
                color = glm::mix(color, vec3(0.78f, 0.85f, 0.92f), 1 - std::exp(-far * 0.009f));
            }
            // As film shows it.
            color =
                glm::clamp(glm::pow(color / (0.18f + color) * 1.16f, vec3(1.15f)), 0.f, 1.f) * 255.f + 0.5f;
            uint8_t* pixel = image.At(face.corner.x + x, face.corner.y + y);
            for (int i = 0; i < 3; ++i) pixel[i] = uint8_t(color[i]);
            pixel[3] = 255;
        }
    }
}

// Puts them side by side in rows, the highest first, and makes a picture that has room for all.
Image Arrange(std::vector<Face>& faces) {
    // Sorted through pointers, because the faces themselves must stay nearest first for the mesh.
    std::vector<Face*> order;
    ivec2 all(0), next(0);
    for (Face& face : faces) {
        order.push_back(&face);
        all.x = std::max(all.x, face.size.x);
    }
    std::stable_sort(order.begin(), order.end(), [](Face* a, Face* b) { return a->size.y > b->size.y; });
    for (Face* face : order) {
        // The widest face sets the width, and the first of a row, being its tallest, sets the
        // row's height. Sizes 100x40, 60x30 and 40x20 land at (0, 0), (0, 40) and (60, 40), in a
        // picture of 100x70.
        if (next.x + face->size.x > all.x) next = {0, all.y};
        if (next.x == 0) all.y += face->size.y;
        face->corner = next;
        next.x += face->size.x;
    }
    return Image(all);
}

Image Develop(std::vector<Face>& faces, const Yard& yard, const vec3& eye) {
    Image image = Arrange(faces);
    constexpr int kBand = 96;  // rows that are worked on at once: whole steps of the light
    std::vector<std::pair<const Face*, int>> bands;
    for (const Face& face : faces)
        for (int y = 0; y < face.size.y; y += kBand) bands.emplace_back(&face, y);
    // Workers draw bands from this counter until none is left. Bands share no pixels, so writing
    // needs no lock, but the yard is read from several threads at once.
    std::atomic<size_t> next = 0;
    std::vector<std::future<void>> workers;
    for (unsigned i = 0; i < std::max(std::thread::hardware_concurrency(), 1u); ++i)
        workers.push_back(std::async(std::launch::async, [&] {
            for (size_t band; (band = next++) < bands.size();) {
                const auto [face, y] = bands[band];
                Develop(*face, y, std::min(y + kBand, face->size.y), yard, eye, image);
            }
        }));
    for (auto& worker : workers) worker.get();
    return image;
}

void Add(Mesh& mesh, const Face& face, const ivec2& texture) {
    const auto first = uint32_t(mesh.vertices.size()), row = uint32_t(face.cells.x + 1);
    for (int y = 0; y <= face.cells.y; ++y)
        for (int x = 0; x <= face.cells.x; ++x) {
            const vec2 at = vec2(x, y) / vec2(face.cells);
            mesh.vertices.push_back(face.At(face.Along(0, at.x), face.Along(1, at.y)).first);
            mesh.uv.push_back((vec2(face.corner + kRim) + at * vec2(face.size - 2 * kRim)) / vec2(texture));
            if (x == face.cells.x || y == face.cells.y) continue;
            const uint32_t a = first + uint32_t(y) * row + uint32_t(x), b = a + 1, c = b + row, d = a + row;
            mesh.triangles.insert(mesh.triangles.end(), {a, b, c, a, c, d});
        }
}

}  // namespace

YardCamera::YardCamera(const Yard& yard)
    : _yard(yard), _root(Node::MakeRoot(_scope, "Yard")), _camera(_root->Create<Camera>()) {
    _camera.clear = Camera::Clear::Color;
    _camera.SetEnabled(false);
}
YardCamera::~YardCamera() = default;

void YardCamera::Build(const vec3& eye) {
    const Thing sky{Thing::Ball, Thing::Plain, eye, vec3(kSky), vec3(1)};
    std::vector<Face> faces;
    const auto add = [&](const Thing& thing) {
        for (int axis = 0; axis < 3; ++axis)
            for (const float side : {-1.f, 1.f})
                if (Face face(thing, axis, side, eye); !face.isHidden) faces.push_back(face);
    };
    for (const Thing& thing : _yard.Things()) add(thing);
    add(sky);
    // The near ones first: what they hide costs nothing.
    std::stable_sort(faces.begin(), faces.end(),
                     [](const Face& a, const Face& b) { return a.reach < b.reach; });
    Image image = Develop(faces, _yard, eye);
    auto mesh = std::make_shared<Mesh>();
    // Add needs the corners that Develop has assigned, and the image's size has to be read before
    // the image moves into the texture.
    for (const Face& face : faces) Add(*mesh, face, image.size);

    // A lens lets less light into the corners.
    _material = std::make_shared<Material>(std::make_shared<Shader>(R"(
        uniform vec2 size;
        vec4 Surface(vec4 color) {
            isInFog = false;
            vec2 off = gl_FragCoord.xy / size - 0.5;
            return vec4(color.rgb * (1.02 - 0.25 * dot(off, off)), 1.0);
        })"));
    _material->Set("_MainTex", std::make_shared<Texture>(std::move(image)));
    // A later build finds the first one's renderer and replaces its mesh and material, so the old
    // yard does not stay in the scene.
    auto* shown = _root->GetInChildren<MeshRenderer>();
    if (!shown) shown = &_root->Create<MeshRenderer>();
    shown->mesh = std::move(mesh);
    shown->SetMaterial(_material);
}

void YardCamera::Take(const Yard::Lens& lens, const std::shared_ptr<Texture>& film) {
    const vec3 eye(lens.pose[3]);
    // Comes before the count is stored, so that a call without a context does not use up the
    // build.
    if (!GpuHandle::HasContext()) return;
    // Only the number of things is compared: one that is changed in place is not painted anew.
    if (const size_t things = _yard.Things().size(); std::exchange(_built, things) != things) Build(eye);
    _material->Set("size", glm::vec4(film->Size(), 0, 0));
    _camera.target = film;
    _camera.Host().SetLocalPosition(eye);
    _camera.Host().SetLocalRotation(glm::quat_cast(glm::mat3(lens.pose)));
    // The lens holds the tangent of half the angle, glm wants the whole angle: 0.65 gives about 66
    // degrees. Left-handed, since a lens looks along the third column of its pose.
    _camera.fixedProjection = glm::perspectiveLH_NO(2 * std::atan(lens.tall), _camera.Aspect(), kNear, kFar);
    _camera.Render();
    _camera.target = nullptr;
}

}  // namespace Orvex::StandIns
