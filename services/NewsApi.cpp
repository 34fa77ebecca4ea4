/*
 * Fetches the player's inbox and reports back what was read or removed. Only fetching updates
 * LastResponse: after a status change or a removal it still shows the old state until the list is
 * fetched again.
 */
#include "services/NewsApi.h"

#include "protocol/quests/EventRpc.pb.h"

namespace Orvex {

ResponseTo<Method::GET_NEWS_POSTS> NewsApi::GetAllNewsPosts() {
    const ProcessActionParams params{.IgnoreErrorMessage = kAnyRefusal};  // the list tells
    return Call<Method::GET_NEWS_POSTS>(params).Then(*this, [](NewsApi& self, const auto& response) {
        // A refused answer is not stored, so the list shown before remains.
        if (response.Result()) self.LastResponse = response;
    });
}

ResponseTo<Method::SET_MESSAGE_STATUS> NewsApi::SetNewsPostStatus(const std::string& newsPostId,
                                                                  Event::MessageReadStatus readStatus) {
    return Call<Method::SET_MESSAGE_STATUS>([&](auto& request) {
        // News posts and private messages share one call; which id is filled in tells them apart,
        // so set only one of them.
        request.set_post_id(newsPostId);
        request.set_read_status(readStatus);
    });
}

ResponseTo<Method::SET_MESSAGE_STATUS> NewsApi::SetPrivateMessageStatus(const std::string& messageUid,
                                                                        Event::MessageReadStatus readStatus) {
    return Call<Method::SET_MESSAGE_STATUS>([&](auto& request) {
        request.set_private_message_uid(messageUid);
        request.set_read_status(readStatus);
    });
}

ResponseTo<Method::REMOVE_MESSAGE> NewsApi::RemovePrivateMessage(const std::string& messageUid) {
    // Goes by the private message's id; there is no such call for news posts here.
    return Call<Method::REMOVE_MESSAGE>([&](auto& request) { request.set_private_message_uid(messageUid); });
}

}  // namespace Orvex
