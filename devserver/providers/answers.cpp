#include "devserver/providers/model.h"

namespace dev {

ModelReply replyTo(const Question &question) {
    if (const auto ordered = replyAsOrdered(question)) return *ordered;
    return {.text = "Nothing is known of this."};
}

}
