#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

namespace google::protobuf {
class Message;
}

namespace cr {

/// The body of a frame. An optional member at its default is left out even when it was set; required numbers and
/// switches are always written, required texts and records once they were set. Nothing when a member holds a value
/// outside its enumeration.
std::optional<std::string> Encode(const google::protobuf::Message& message);

/// Replaces the message by what the body holds. Required members may be missing and unknown ones are kept for the next
/// Encode. False, with the message cleared, for a body that is cut short, has a member of the wrong wire type or a
/// value outside its enumeration.
[[nodiscard]] bool Decode(std::string_view body, google::protobuf::Message& message);

/// The same for a known type, which is looked up only once: the road of every frame.
struct ContractShape;
const ContractShape& ShapeOf(const google::protobuf::Message& message);
[[nodiscard]] bool Decode(std::string_view body, google::protobuf::Message& message, const ContractShape& shape);
template <class M>
requires(!std::is_same_v<M, google::protobuf::Message>) [[nodiscard]] bool Decode(std::string_view body, M& message) {
    static const ContractShape& shape = ShapeOf(message);
    return Decode(body, message, shape);
}

/// The body of the requests that carry a bare value: always written, 0 and "" included.
std::string EncodeValue(int32_t value);
std::string EncodeValue(std::string_view value);

}  // namespace cr
