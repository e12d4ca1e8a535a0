/*
 * Runs Lua stories within limits and carries values between them and the game. Run and the call of
 * a Value both go through State::Call, which sets the limits, notes the lines of an error and
 * throws it as a C++ exception. The other way, CallHost takes the arguments off Lua's stack, runs
 * the bound function and turns what it throws into a Lua error. Texts and numbers are copied;
 * tables and functions stay in Lua's registry, held by Handles that also keep the state open. The
 * constructor removes and wraps library functions before a story is loaded.
 */
#include "engine/script/Interpreter.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <ctime>
#include <limits>
#include <lua.hpp>

#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/script/TextPattern.h"

namespace Engine {
namespace Script {

namespace {
constexpr int stepsAtOnce = 1000;
constexpr long mostSteps = 100'000'000;
// No steps are counted inside the library's functions, so a run has a time as well, and a single call of them a bound.
constexpr std::chrono::nanoseconds longestRun = std::chrono::seconds(4);
// Compared with an estimate made before the call. A table of 31622 entries may be sorted, as its
// square is just below this; one of 31623 may not.
constexpr double mostLibrarySteps = 1e9;
// For the script's own things, and as much again for the copies of what it hands to the game.
constexpr std::size_t mostBytes = 16 << 20;
}  // namespace

// Must be owned by a shared_ptr, since Keep hands out shares of it. Lua is closed when the
// interpreter and the last Handle have let go.
class State : public std::enable_shared_from_this<State> {
public:
  // Lua allocates during this very call, so it stands in the body, where bytesUsed is already 0.
  State() { lua = lua_newstate(&Allocate, this); }
  ~State() { lua_close(lua); }
  // Lua's callbacks get no State, but the allocator's user data is the one given at the start.
  static State& Of(lua_State* lua) {
    void* state = nullptr;
    lua_getallocf(lua, &state);
    return *static_cast<State*>(state);
  }

  // The game may keep what it is handed, and one long text can be handed over again and again.
  void CountCopy(std::size_t textSize) {
    // The sum is never lowered, so it covers the whole life of the state, even if the game drops
    // its copies. A text of 1 MiB passes 15 times; the 16th exceeds the bound through the added
    // sizeof(Value).
    if ((bytesCopied += sizeof(Value) + textSize) > mostBytes) throw ScriptError("", "the script hands over more than there is memory for");
  }

  // Leaves the stack as it is. The size is counted before anything is copied, and for a table or
  // function only the Value itself counts. Types without a case, such as userdata, become nil.
  Value Take(int index) {
    CountCopy(lua_type(lua, index) == LUA_TSTRING ? lua_rawlen(lua, index) : 0);
    switch (lua_type(lua, index)) {
      case LUA_TBOOLEAN: return Value::Content(lua_toboolean(lua, index) != 0);
      case LUA_TNUMBER: return Value::Content(lua_tonumber(lua, index));
      case LUA_TSTRING: {
        std::size_t size = 0;
        const char* text = lua_tolstring(lua, index, &size);
        return Value::Content(std::string(text, size));
      }
      case LUA_TTABLE: return Value::Content(Keep<Table>(index));
      case LUA_TFUNCTION: return Value::Content(Keep<Function>(index));
      default: return {};
    }
  }
  // A table or function is pushed onto the stack of the state it came from, so it must belong to
  // this one.
  void Push(const Value& value) {
    struct Visitor {
      lua_State* lua;
      void operator()(std::monostate) const { lua_pushnil(lua); }
      void operator()(bool flag) const { lua_pushboolean(lua, flag); }
      void operator()(double number) const { lua_pushnumber(lua, number); }
      void operator()(const std::string& text) const { lua_pushlstring(lua, text.data(), text.size()); }
      void operator()(const Handle& handle) const { handle.Push(); }
    };
    std::visit(Visitor{lua}, value.Get());
  }

  // Calls what lies below its arguments on the stack; leaves one result.
  void Call(int arguments) {
    steps = 0;
    end = WorkingTime() + longestRun;
    lua_sethook(lua, &CountSteps, LUA_MASKCOUNT, stepsAtOnce);
    // Lua calls no handler when memory runs out; without this the lines of an earlier error would
    // be reported then.
    linesOfError.clear();
    // The handler goes below the function. With a function and two arguments on the stack, the top
    // is 3 and the handler takes place 1; the result then lies at 2 and drops to 1 when the
    // handler is removed.
    const int handler = lua_gettop(lua) - arguments;
    lua_pushcfunction(lua, &NoteLines);
    lua_insert(lua, handler);
    // The old value is restored, not just false or true, because a function of the game may call
    // back into the script.
    const bool wasInScript = std::exchange(isInScript, true);
    const int result = lua_pcall(lua, arguments, 1, handler);
    isInScript = wasInScript;
    // Looked at before the result: the game's exception also arrives as a failed call, and Raise
    // would reduce it to a ScriptError. The exchange keeps it from being thrown again by the next
    // call.
    if (const std::exception_ptr own = std::exchange(thrown, nullptr)) {
      lua_settop(lua, 0);
      std::rethrow_exception(own);
    }
    if (result != LUA_OK) Raise();
    lua_remove(lua, handler);
  }
  std::vector<int> Lines() const {
    std::vector<int> lines;
    lua_Debug place{};
    // Goes from the innermost call outward. C functions have no current line and are left out.
    // Once the calls are gone, the lines that NoteLines saved are given instead.
    for (int level = 0; lua_getstack(lua, level, &place); ++level)
      if (lua_getinfo(lua, "l", &place) && place.currentline > 0) lines.push_back(place.currentline);
    return lines.empty() ? linesOfError : lines;
  }
  // Leaves by a Lua error, so it may only be called while Lua runs under the lua_pcall of Call.
  void CheckTime() const {
    if (steps > mostSteps || WorkingTime() > end) luaL_error(lua, "the script does not come to an end");
  }
  [[noreturn]] void Raise() {
    // The text belongs to Lua, so it is copied before the stack is cleared. For a table or nil
    // there is none.
    const char* text = lua_tostring(lua, -1);
    std::string message = text ? text : "the script raised something that is no text";
    lua_settop(lua, 0);
    // "story 7:12: what is wrong"
    const auto colon = message.find(": ");
    if (colon == std::string::npos) throw ScriptError(name, message);
    throw ScriptError(message.substr(0, colon), message.substr(colon + 2));
  }

  lua_State* lua;
  std::string name;
  std::exception_ptr thrown;
  long steps = 0;
  bool isInScript = false;  // only the script is refused memory: the game's own calls could not take a no

private:
  // Lua's allocator: size 0 frees, anything else allocates or resizes. For a new block oldSize
  // tells the kind of object, not a size, so it counts as 0.
  static void* Allocate(void* owner, void* block, std::size_t oldSize, std::size_t size) {
    State& state = *static_cast<State*>(owner);
    const std::size_t held = block ? oldSize : 0, total = state.bytesUsed - held + size;
    // Shrinking is never refused, because Lua relies on it to succeed. The size is tested by
    // itself too, since a huge one could wrap the total around to a small number.
    if (size > held && state.isInScript && (size > mostBytes || total > mostBytes)) return nullptr;
    if (size == 0) std::free(block);
    void* moved = size == 0 ? nullptr : std::realloc(block, size);
    // After a failed realloc the old block is still there, so the count stays.
    if (moved || size == 0) state.bytesUsed = total;
    return moved;
  }
  template <class T>
  T Keep(int index) {
    // Each call gets a new number in the registry, even for the same table, so sameness is judged
    // by the address. It cannot pass to another object while the registry holds this one.
    const void* identity = lua_topointer(lua, index);
    lua_pushvalue(lua, index);
    return T(shared_from_this(), luaL_ref(lua, LUA_REGISTRYINDEX), identity);
  }
  // Hears of an error before the calls that led to it are gone. Gives the message back as it is.
  static int NoteLines(lua_State* lua) {
    Of(lua).linesOfError = Of(lua).Lines();
    return 1;
  }
  static void CountSteps(lua_State* lua, lua_Debug*) {
    Of(lua).steps += stepsAtOnce;
    Of(lua).CheckTime();
  }
  // Of this thread: a busy machine stops nobody's story.
  static std::chrono::nanoseconds WorkingTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
  }

  std::vector<int> linesOfError;
  std::size_t bytesUsed = 0, bytesCopied = 0;
  std::chrono::nanoseconds end{};
};

Handle::Handle(std::shared_ptr<State> state, int number, const void* identity)
    : slot(std::make_shared<const Slot>(std::move(state), number, identity)) {}
// The member state is released only after this body, so Lua is still open here, even if this was
// its last owner. Lua may give the number to another value afterwards.
Handle::Slot::~Slot() { luaL_unref(state->lua, LUA_REGISTRYINDEX, number); }
void Handle::Push() const { lua_rawgeti(slot->state->lua, LUA_REGISTRYINDEX, slot->number); }

// Lua's own rule, by which 0 and the empty text are true.
bool Value::IsTruthy() const {
  const bool* flag = std::get_if<bool>(&content);
  return !IsNil() && (!flag || *flag);
}
// Unlike IsTruthy, 0 is false here, and so are texts, tables and functions.
bool Value::AsCondition() const {
  if (const bool* flag = std::get_if<bool>(&content)) return *flag;
  const double* number = std::get_if<double>(&content);
  return number && *number != 0;
}

Value Value::operator()(std::initializer_list<Value> arguments) const {
  const Function* function = std::get_if<Function>(&content);
  if (!function) throw ScriptError("", "something that is no function was called");
  State& state = function->Owner();
  function->Push();
  for (const Value& argument : arguments) state.Push(argument);
  state.Call(static_cast<int>(arguments.size()));
  // Copied before the pop, as Lua may collect a text that is no longer on the stack.
  Value result = state.Take(-1);
  lua_pop(state.lua, 1);
  return result;
}

bool operator==(const Value& a, const Value& b) {
  // Different kinds are never equal, so "12" and 12 differ. Past this line both sides hold the
  // same alternative, which the std::get calls rely on.
  if (a.content.index() != b.content.index()) return false;
  const auto identity = [](const Value& value) {
    const Table* table = std::get_if<Table>(&value.content);
    return table ? table->Identity() : std::get<Function>(value.content).Identity();
  };
  switch (a.content.index()) {
    case 0: return true;
    case 1: return std::get<bool>(a.content) == std::get<bool>(b.content);
    case 2: return std::get<double>(a.content) == std::get<double>(b.content);
    case 3: return std::get<std::string>(a.content) == std::get<std::string>(b.content);
    default: return identity(a) == identity(b);
  }
}

namespace {
// "10000003", not "10000003.0": stories join numbers into names.
std::string NumberText(double number) {
  char text[40];
  std::snprintf(text, sizeof text, LUA_NUMBER_FMT, number);
  return text;
}
}  // namespace

// Nil leaves the target as the caller made it; a flag, table or function is refused.
void Read(const Argument& argument, std::optional<std::string>& to) {
  if (const auto* text = std::get_if<std::string>(&argument.value.Get()))
    to = *text;
  else if (const auto* number = std::get_if<double>(&argument.value.Get()))
    to = NumberText(*number);
  else if (!argument.value.IsNil())
    argument.complain("a text");
}
void Read(const Argument& argument, std::string& to) {
  std::optional<std::string> text;
  Read(argument, text);
  to = text.value_or("");
}
void Read(const Argument& argument, bool& to) { to = argument.value.IsTruthy(); }
// The text "12" gives 12 and "abc" gives 0. Nil changes nothing, so the caller must have set a
// start value.
void Read(const Argument& argument, double& to) {
  if (const auto* number = std::get_if<double>(&argument.value.Get()))
    to = *number;
  else if (const auto* text = std::get_if<std::string>(&argument.value.Get()))
    to = Parse<double>(*text).value_or(0);
  else if (!argument.value.IsNil())
    argument.complain("a number");
}
void Read(const Argument& argument, Value& to) { to = argument.value; }
// Unlike texts and numbers, a table cannot be left out: nil is refused too.
void Read(const Argument& argument, Table& to) {
  if (const auto* table = std::get_if<Table>(&argument.value.Get()))
    to = *table;
  else
    argument.complain("a table");
}
void Read(const Argument& argument, Function& to) {
  if (const auto* function = std::get_if<Function>(&argument.value.Get()))
    to = *function;
  else
    argument.complain("a function");
}
void Read(const Argument& argument, std::vector<std::string>& to) {
  if (argument.value.IsNil()) return;
  const auto* table = std::get_if<Table>(&argument.value.Get());
  if (!table) return argument.complain("a list of texts");
  State& state = table->Owner();
  table->Push();
  for (int i = 1;; ++i) {
    // Raw access runs no metamethod, so no script code starts outside of Call.
    lua_rawgeti(state.lua, -1, i);
    const Value entry = state.Take(-1);
    lua_pop(state.lua, 1);
    if (entry.IsNil()) break;
    // Entries follow the rules of a single text: {1, "b"} gives "1" and "b", while true among them
    // is refused.
    Read({entry, argument.complain}, to.emplace_back());
  }
  lua_pop(state.lua, 1);
}
void Read(const Argument& argument, std::map<std::string, float>& to) {
  if (argument.value.IsNil()) return;
  const auto* table = std::get_if<Table>(&argument.value.Get());
  if (!table) return argument.complain("a table");
  lua_State* lua = table->Owner().lua;
  table->Push();
  for (lua_pushnil(lua); lua_next(lua, -2) != 0; lua_pop(lua, 1)) {
    // The types are tested first because lua_tostring would turn a number key into a text in
    // place, and lua_next would lose its way. The loop's own step still pops the value.
    if (lua_type(lua, -2) != LUA_TSTRING || lua_type(lua, -1) != LUA_TNUMBER) continue;
    table->Owner().CountCopy(lua_rawlen(lua, -2));
    to[lua_tostring(lua, -2)] = ToFloat(lua_tonumber(lua, -1));
  }
  lua_pop(lua, 1);
}

float ToFloat(double number) {
  // Converting a double beyond float's range is undefined, so it is clamped first: 1e300 becomes
  // the largest float.
  constexpr double most = std::numeric_limits<float>::max();
  return static_cast<float>(std::clamp(number, -most, most));
}

std::int64_t ToInteger(double number) {
  // This is 2 to the 63rd, the first value too large. NaN fails both comparisons and gives 0; -2.7
  // gives -2.
  constexpr double limit = 9223372036854775808.0;
  return number > -limit && number < limit ? static_cast<std::int64_t>(number) : 0;
}

}  // namespace Script

namespace {

// The view points into Lua's memory and holds while the value stays on the stack. The value must
// be a text or number, or the pointer is null.
std::string_view TextAt(lua_State* lua, int index) {
  std::size_t size = 0;
  const char* text = lua_tolstring(lua, index, &size);  // makes a text of a number
  return {text, size};
}

// Estimates the worst case without running the function. Sorting counts as the square of the
// length. Wrong arguments count as 0, so that the library raises its own error.
double StepsOfLibrary(lua_State* lua, std::string_view function) {
  if (function == "sort") return std::pow(lua_istable(lua, 1) ? static_cast<double>(lua_rawlen(lua, 1)) : 0, 2);
  if (function != "find" && function != "match" && function != "gmatch" && function != "gsub") return 0;
  if (!lua_isstring(lua, 1) || !lua_isstring(lua, 2)) return 0;
  const std::string_view text = TextAt(lua, 1), pattern = TextAt(lua, 2);
  // A pattern of 10 letters on a text of 999 gives 10 * 1000 = 10000. That is the whole cost of a
  // plain find; if it is already over the bound, the closer estimate is spared.
  const double plainSteps = static_cast<double>(pattern.size()) * (static_cast<double>(text.size()) + 1);
  if (plainSteps > Script::mostLibrarySteps || (function == "find" && lua_toboolean(lua, 4))) return plainSteps;
  // In gmatch a leading '^' is no anchor, so the search starts at each letter.
  return Script::MostStepsOfSearch(pattern, text, pattern.starts_with('^') && function != "gmatch");
}

// A function of the library, which is the upvalue before its name.
int CallLibrary(lua_State* lua) {
  // The hook does not fire inside C functions, so a loop of costly calls is also stopped here.
  Script::State::Of(lua).CheckTime();
  if (StepsOfLibrary(lua, lua_tostring(lua, lua_upvalueindex(2))) > Script::mostLibrarySteps)
    return luaL_error(lua, "this would take too long");
  // Called directly, the function finds the arguments where it expects them, but the upvalues are
  // those of this closure.
  return lua_tocfunction(lua, lua_upvalueindex(1))(lua);
}

void BoundLibrary(lua_State* lua, const char* name) {
  lua_getglobal(lua, name);
  std::vector<std::string> functions;
  for (lua_pushnil(lua); lua_next(lua, -2) != 0; lua_pop(lua, 1))
    if (lua_iscfunction(lua, -1)) functions.emplace_back(lua_tostring(lua, -2));
  // The names are gathered first, so the table is not changed while lua_next walks it. As the same
  // table is kept, text:find() reaches the wrapper too.
  for (const std::string& function : functions) {
    lua_getfield(lua, -1, function.c_str());
    lua_pushstring(lua, function.c_str());
    lua_pushcclosure(lua, &CallLibrary, 2);
    lua_setfield(lua, -2, function.c_str());
  }
  lua_pop(lua, 1);
}

// The library's own setmetatable, which is its upvalue, but without finalizers: no steps are counted in them.
int SetMetatable(lua_State* lua) {
  lua_settop(lua, 2);
  lua_pushliteral(lua, "__gc");
  if (lua_istable(lua, 2)) {
    // A raw read, so an __index cannot hide the field. Checking now is enough: Lua marks an object
    // for finalizing when the metatable is set, not when __gc is added later.
    lua_rawget(lua, 2);
    if (!lua_isnil(lua, -1)) return luaL_error(lua, "a script cannot have finalizers");
  }
  lua_pop(lua, 1);
  return lua_tocfunction(lua, lua_upvalueindex(1))(lua);
}

}  // namespace

Interpreter::Interpreter() : state(std::make_shared<Script::State>()) {
  lua_State* lua = state->lua;
  static constexpr luaL_Reg libraries[] = {{"_G", luaopen_base},
                                           {LUA_STRLIBNAME, luaopen_string},
                                           {LUA_TABLIBNAME, luaopen_table},
                                           {LUA_MATHLIBNAME, luaopen_math},
                                           {LUA_BITLIBNAME, luaopen_bit32}};
  for (const auto& [name, open] : libraries) {
    luaL_requiref(lua, name, open, 1);
    lua_pop(lua, 1);
  }
  // What reaches files, other texts or the machinery itself is not for stories.
  for (const char* name :
       {"load", "loadstring", "loadfile", "dofile", "require", "package", "pcall", "xpcall", "coroutine", "os", "io", "debug"}) {
    // Without pcall, xpcall and coroutines a script cannot catch the error that stops it and go
    // on.
    lua_pushnil(lua);
    lua_setglobal(lua, name);
  }
  lua_getglobal(lua, "string");
  lua_pushnil(lua);
  lua_setfield(lua, -2, "dump");
  lua_pop(lua, 1);
  for (const char* library : {LUA_STRLIBNAME, LUA_TABLIBNAME}) BoundLibrary(lua, library);
  lua_getglobal(lua, "setmetatable");
  lua_pushcclosure(lua, &SetMetatable, 1);
  lua_setglobal(lua, "setmetatable");
  lua_pushcfunction(lua, [](lua_State* lua) {
    std::string line;
    for (int i = 1; i <= lua_gettop(lua); ++i) {
      line += (i > 1 ? "\t" : "") + std::string(luaL_tolstring(lua, i, nullptr));
      lua_pop(lua, 1);
    }
    Log::Info("{0}: {1}", Script::State::Of(lua).name, line);
    return 0;
  });
  lua_setglobal(lua, "print");
}

void Interpreter::Set(const std::string& name, Script::Value value) {
  state->Push(value);
  lua_setglobal(state->lua, name.c_str());
}

void Interpreter::SetTable(const std::string& name, const std::vector<std::pair<std::string, double>>& entries) {
  lua_newtable(state->lua);
  for (const auto& [key, value] : entries) {
    lua_pushnumber(state->lua, value);
    lua_setfield(state->lua, -2, key.c_str());
  }
  lua_setglobal(state->lua, name.c_str());
}

namespace {

struct HostFunction {
  std::string name;
  std::function<std::optional<std::string>(const std::vector<Script::Value>&, const std::function<void(std::size_t, const char*)>&)> call;
};

// Exceptions must not pass through Lua, and a Lua error may jump over destructors. So everything
// with a destructor lives in the inner block, and lua_error is called only after it.
int CallHost(lua_State* lua) {
  Script::State& state = Script::State::Of(lua);
  bool hasFailed = false;
  state.isInScript = false;
  {
    const auto& host = *static_cast<HostFunction*>(lua_touserdata(lua, lua_upvalueindex(1)));
    try {
      std::vector<Script::Value> values;
      for (int i = 1; i <= lua_gettop(lua); ++i) values.push_back(state.Take(i));
      // Indices start at 0, the message at 1: index 0 reads "argument 1 of".
      const auto result = host.call(values, [&host](std::size_t index, const char* wanted) {
        throw ScriptError("", "argument " + std::to_string(index + 1) + " of " + host.name + " must be " + wanted);
      });
      if (result)
        lua_pushlstring(lua, result->data(), result->size());
      else
        lua_pushnil(lua);
    } catch (const ScriptError& complaint) {
      // Puts the place of the call in front, such as "story 7:12: ", which Raise later splits off
      // again.
      luaL_where(lua, 1);
      lua_pushstring(lua, complaint.Why().c_str());
      lua_concat(lua, 2);
      hasFailed = true;
    } catch (...) {
      // It travels beside the script's own error, whole, and comes out of Run.
      state.thrown = std::current_exception();
      lua_pushstring(lua, "a function of the game failed");
      hasFailed = true;
    }
  }
  state.isInScript = true;
  return hasFailed ? lua_error(lua) : 1;
}

}  // namespace

// The unnamed int only tells this overload from the template, which passes 0.
void Interpreter::Bind(const std::string& name, Caller function, int) {
  lua_State* lua = state->lua;
  // The function lives in Lua's memory and is built before __gc is attached, so the destructor
  // cannot meet raw bytes. It goes when the closure is collected, at the latest when the state
  // closes.
  new (lua_newuserdata(lua, sizeof(HostFunction))) HostFunction{name, std::move(function)};
  lua_newtable(lua);
  lua_pushcfunction(lua, [](lua_State* lua) {
    static_cast<HostFunction*>(lua_touserdata(lua, 1))->~HostFunction();
    return 0;
  });
  lua_setfield(lua, -2, "__gc");
  lua_setmetatable(lua, -2);
  lua_pushcclosure(lua, &CallHost, 1);
  lua_setglobal(lua, name.c_str());
}

void Interpreter::Run(const std::string& text, const std::string& name) {
  // Set before loading, since Raise uses it when a message has no place. The "=" makes Lua show
  // the name unchanged in its messages.
  state->name = name;
  // Texts only: a compiled chunk could reach any memory.
  if (luaL_loadbufferx(state->lua, text.data(), text.size(), ("=" + name).c_str(), "t") != LUA_OK) state->Raise();
  state->Call(0);
  lua_pop(state->lua, 1);
}

std::vector<int> Interpreter::Lines() const { return state->Lines(); }

}  // namespace Engine

// Equal values must have equal hashes. Tables share one hash, as do functions and both flags;
// operator== tells them apart.
std::size_t std::hash<Engine::Script::Value>::operator()(const Engine::Script::Value& value) const noexcept {
  if (const auto* text = std::get_if<std::string>(&value.Get())) return std::hash<std::string>()(*text);
  if (const auto* number = std::get_if<double>(&value.Get())) return std::hash<double>()(*number);
  return value.Get().index();
}
