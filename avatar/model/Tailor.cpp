/*
 * Builds meshes from rows of JSON and keeps each in a map, so that asking again for the same key
 * gives the same shared mesh. Rows are read through Row, where an unknown id counts as an empty
 * one; the face below what is worn on a head is found through FaceOf.
 */
#include "avatar/model/Tailor.h"

#include <nlohmann/json.hpp>

#include "avatar/model/Garment.h"

namespace Orvex {

using Json = nlohmann::json;

bool Tailor::Knows(const std::string& id) const { return _rows->contains(id); }
bool Tailor::IsHat(const std::string& head) const { return Row(head).value("hat", false); }

const Json& Tailor::Row(const std::string& id) const {
    // Static, since callers hold on to the reference after the call.
    static const Json kNone = Json::object();
    auto found = _rows->find(id);
    return found == _rows->end() ? kNone : *found;
}

std::string Tailor::FaceOf(const std::string& head) const {
    const Json& row = Row(head);
    // A string points to another row; otherwise the head is its own face.
    return row.contains("face") && row["face"].is_string() ? row["face"].get<std::string>() : head;
}

std::shared_ptr<Mesh> Tailor::MakeEyes(const std::string& head) {
    auto& made = _made["eyes of " + head];
    if (made) return made;
    Garment garment(_detail);
    garment.Eyes(Row(FaceOf(head)).value("face", Json::object()));
    return made = garment.Finish();
}

std::shared_ptr<Mesh> Tailor::Make(Slot slot, const std::string& id, bool underHat) {
    // A reference into the map, so the assignment at the end stores the mesh. Hair under a hat has
    // its own key.
    auto& made = _made[id + (underHat ? " under a hat" : "")];
    if (made) return made;
    const Json &row = Row(id), &face = Row(FaceOf(id));
    Garment garment(_detail);
    auto add = [&](const Json& from) {
        for (const Json& piece : from.value("add", Json::array()))
            if (!underHat || !piece.value("top", false)) garment.Add(piece);
    };
    if (slot == Head) garment.Face(face.value("face", Json::object()));
    // A head that is its own face would otherwise get its pieces twice, here and below.
    if (&face != &row) add(face);
    if (row.contains("shell")) garment.Hair(row["shell"], underHat);
    if (row.contains("beard")) garment.Beard(row["beard"]);
    const bool bare = slot < Upper || row.value("bare", false);
    garment.Wear(row.value("wear", Json::array()), bare            ? Garment::Half::None
                                                   : slot == Upper ? Garment::Half::Upper
                                                                   : Garment::Half::Lower);
    add(row);
    return made = garment.Finish();
}

}  // namespace Orvex
