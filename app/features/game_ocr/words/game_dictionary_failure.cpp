/*
 * Rethrows the failure to sort it by type: a refusal carries its own code, a JsonError gives
 * "invalidResponse", other standard exceptions `otherwise`.
 */
#include "game_dictionary_failure.h"
#include "core/json/json.h"

QString gameCodeOf(std::exception_ptr failure, const char *otherwise) {
    try {
        std::rethrow_exception(failure);
    } catch (const GameDictionaryFailure &refusal) {
        return refusal.what();
    } catch (const JsonError &) { return "invalidResponse"; } catch (const std::exception &) {
        return otherwise;
    }
}
