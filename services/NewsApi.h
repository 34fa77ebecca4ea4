#pragma once

#include "protocol/Forward.h"
#include "rpc/BasePlatformApi.h"
#include "rpc/calls/Game.h"

namespace Orvex {

// The player's inbox: news posts and private messages.
class NewsApi : public BasePlatformApi {
public:
    ResponseTo<Method::GET_NEWS_POSTS> GetAllNewsPosts();
    ResponseTo<Method::GET_NEWS_POSTS> LastResponse;  // stays when no answer comes

    // What comes with a message is given to the player once it is REDEEMED.
    ResponseTo<Method::SET_MESSAGE_STATUS> SetNewsPostStatus(const std::string& newsPostId,
                                                             Event::MessageReadStatus readStatus);
    ResponseTo<Method::SET_MESSAGE_STATUS> SetPrivateMessageStatus(const std::string& messageUid,
                                                                   Event::MessageReadStatus readStatus);
    ResponseTo<Method::REMOVE_MESSAGE> RemovePrivateMessage(const std::string& messageUid);
};

}  // namespace Orvex
