/*
 * Gives Lua scripts a global encode function and a table of message numbers. A call finds the
 * message type by name among those compiled into the program, fills a new message from the
 * script's table, going down into nested tables, and hands back the serialized bytes. Failure
 * travels as false with its reason in a string, and turns into a Lua error only in the outermost
 * function, when the message has already been destroyed.
 */
#include "contracts/for_scripts.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>
#include <google/protobuf/text_format.h>

#include <lua.hpp>

#include "contracts/codec.h"
#include "contracts/msg_id.h"

namespace cr {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::DescriptorPool;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::MessageFactory;

/// Fills messages from tables. Reads them raw: a Lua error would jump over destructors.
struct TableReader {
    lua_State* l;
    // The caller's string: it holds the reason once a method here has returned false.
    std::string& fault;

    /// From the top of the stack, as all below. After a fault, things are left there.
    bool Read(Message& message) {
        const Descriptor& type = *message.GetDescriptor();
        // A nested message is read while the key and value that lead to it are still on the stack,
        // so each level reserves its own slots.
        if (!lua_istable(l, -1) || !lua_checkstack(l, 8)) return Refuse(type.full_name() + " is made of a table");
        for (lua_pushnil(l); lua_next(l, -2); lua_pop(l, 1)) {
            // The type is checked first because lua_tostring would turn a numeric key into a
            // string in place, and lua_next would then lose its way.
            const std::string name = lua_type(l, -2) == LUA_TSTRING ? lua_tostring(l, -2) : "field without a name";
            const FieldDescriptor* field = type.FindFieldByName(name);
            if (!field) return Refuse(type.full_name() + " has no " + name);
            if (!(field->is_repeated() ? ReadList(message, field) : ReadValue(message, field))) return false;
        }
        return true;
    }

private:
    bool ReadList(Message& message, const FieldDescriptor* field) {
        if (!lua_istable(l, -1)) return Refuse(field->full_name() + " is a list");
        // Only the keys 1 to n are read; other keys in a list's table are passed over.
        for (lua_Integer i = 1, n = static_cast<lua_Integer>(lua_rawlen(l, -1)); i <= n; ++i) {
            lua_rawgeti(l, -1, i);
            if (!ReadValue(message, field)) return false;
            lua_pop(l, 1);
        }
        return true;
    }
    bool ReadValue(Message& message, const FieldDescriptor* field) {
        const auto& access = *message.GetReflection();
        // An empty table still creates the nested message, so it counts as present.
        if (field->message_type())
            return Read(field->is_repeated() ? *access.AddMessage(&message, field)
                                             : *access.MutableMessage(&message, field));
        const int is = lua_type(l, -1);
        // Text is copied with its length, so zero bytes inside it survive. Only a Lua string gets
        // in here: a number for a text field goes on to the parser, which refuses it for want of
        // quotes.
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING && is == LUA_TSTRING) {
            size_t size = 0;
            const char* text = lua_tolstring(l, -1, &size);
            field->is_repeated() ? access.AddString(&message, field, {text, size})
                                 : access.SetString(&message, field, {text, size});
            return true;
        }
        // Other values become text for the protobuf parser, which knows enumeration names and
        // checks ranges: 1 << 40 becomes "1099511627776" and is refused by a 32-bit field. A
        // number that Lua holds as a float, such as 1.5, gives no text and is refused under its
        // type name, "number".
        const std::string text = is == LUA_TBOOLEAN     ? (lua_toboolean(l, -1) ? "true" : "false")
                                 : is == LUA_TSTRING    ? lua_tostring(l, -1)
                                 : lua_isinteger(l, -1) ? std::to_string(lua_tointeger(l, -1))
                                                        : "";
        using google::protobuf::TextFormat;
        return TextFormat::Parser().ParseFieldValueFromString(text, field, &message) ||
               Refuse(field->full_name() + " can't be " + (text.empty() ? lua_typename(l, is) : text));
    }
    bool Refuse(std::string why) {
        fault = std::move(why);
        return false;
    }
};

/// The body, or what is wrong.
bool EncodeTable(lua_State* l, std::string& answer) {
    const std::string name = lua_type(l, 1) == LUA_TSTRING ? lua_tostring(l, 1) : "";
    const Descriptor* type = DescriptorPool::generated_pool()->FindMessageTypeByName(name);
    if (!type) {
        answer = "there is no message \"" + name + "\"";
        return false;
    }
    const std::unique_ptr<Message> message(MessageFactory::generated_factory()->GetPrototype(type)->New());
    // Brings the table to the top, where Read expects it. Surplus arguments are dropped, and a
    // missing one becomes nil, which Read refuses.
    lua_settop(l, 2);
    if (!TableReader{l, answer}.Read(*message)) return false;
    answer = Encode(*message).value_or("");
    return true;
}

int EncodeForLua(lua_State* l) {
    thread_local std::string answer;  // outlives a Lua error
    const bool done = EncodeTable(l, answer);
    // Copied to the Lua stack on top of whatever a fault left there. Lua takes just this one value
    // as the result and discards the rest.
    lua_pushlstring(l, answer.data(), answer.size());
    return done ? 1 : luaL_error(l, "%s", lua_tostring(l, -1));
}

}  // namespace

void AddContracts(lua_State* l) {
    // Raw: what scripts did to their globals must not matter.
    lua_pushglobaltable(l);
    lua_pushstring(l, "encode");
    lua_pushcfunction(l, EncodeForLua);
    lua_rawset(l, -3);
    lua_pushstring(l, "eMsgId");
    lua_newtable(l);
// Expands once per entry of the list that also makes the C++ enum, so both agree on names and
// numbers. None is added to the enum by hand and is therefore absent here.
#define CR_MSG(name, value)    \
    lua_pushstring(l, #name);  \
    lua_pushinteger(l, value); \
    lua_rawset(l, -3);
#include "contracts/msg_id.inc"
#undef CR_MSG
    // The name pushed before the table was made is still waiting below it as the key.
    lua_rawset(l, -3);
    lua_pop(l, 1);
}

}  // namespace cr
