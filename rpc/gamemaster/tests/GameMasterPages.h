/*
 * Builds a download answer from the same table that the game uses, so a row added there is in the
 * test page without further work. CompletePage packs one template for each entry, and
 * ChangeTemplate unpacks those with a given field, lets the test alter them and packs them again.
 */
#pragma once

#include "protocol/gamemaster/GmtRpc.pb.h"
#include "protocol/platform/GameMasterRpc.pb.h"
#include "rpc/gamemaster/GameSettings.h"
#include "runtime/messages/Message.h"

namespace Orvex {

using GmPage = Corvane::Platform::GameMaster::DownloadGmTemplatesResponseProto;

// Every template that the game wants, with its payload present but empty. Lists carry their field as an id.
inline GmPage CompletePage() {
    GmPage page;
    page.set_result(GmPage::COMPLETE);
    // Both the template's id and its field are needed: single templates have a fixed id, while
    // lists are told by the field.
    const auto add = [&](const char* id, const char* property) {
        Rpc::OrvexClientGameMasterTemplateProto all;
        // Touching the submessage marks it as present, so even an empty one is written out.
        // Without this the data would be zero bytes and the field would count as missing.
        all.GetReflection()->MutableMessage(&all, FindField(all, property));
        auto& raw = *page.add_template_();
        raw.set_template_id(id);
        raw.set_data(all.SerializeAsString());
    };
// Templates come first in table order and the lists after them. Tests that cut the page by index
// rely on this: index 0 is the game's own template.
#define ADD(Entry, Accessor, Payload, Config, Property) add(Config, Property);
    GMT_TEMPLATES(ADD)
#undef ADD
#define ADD(Entry, Package, Payload, Property) add(Property, Property);
    GMT_LISTS(ADD)
#undef ADD
    return page;
}

// The change gets the whole template message, not just the payload, and applies to each template
// that has the field. If none has it, the page stays as it was without a complaint.
template <class Change>
void ChangeTemplate(GmPage& page, std::string_view property, Change change) {
    for (auto& raw : *page.mutable_template_()) {
        // Expects payloads that parse, as CompletePage writes them, so garbled data is to be put
        // in after the last change.
        auto all = *ParseMessage<Rpc::OrvexClientGameMasterTemplateProto>(raw.data());
        // Asks for presence, not content, so it finds the empty payloads of CompletePage too.
        if (!all.GetReflection()->HasField(all, FindField(all, property))) continue;
        change(all);
        // The parsed message is a copy; without this the change would be lost.
        raw.set_data(all.SerializeAsString());
    }
}

}  // namespace Orvex
