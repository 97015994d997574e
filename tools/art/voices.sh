#!/bin/bash
# Makes assets/audio/say_*.ogg: what a man and a woman call out at the tables. Needs flite and sox.
set -euo pipefail
assets=$(cd "$(dirname "$0")/../.." && pwd)/assets
out=$assets/audio
tmp=$(mktemp -d)
trap 'rm -rf "$tmp"' EXIT

# say <name> <text> [<quality> <rate>]: close to the ear, in the sounds' room. All are equally loud to the ear, whatever
# their peaks are.
say() {
  local who voice pitch loud
  for who in "man rms 112" "woman slt 196"; do
    read -r who voice pitch <<<"$who"
    flite -voice "$voice" --setf duration_stretch=1.06 --setf int_f0_target_mean="$pitch" \
      --setf int_f0_target_stddev=24 -t "$2" -o "$tmp/a.wav"
    sox -R "$tmp/a.wav" -b 24 -r "${4:-32000}" "$tmp/b.wav" \
      silence 1 0.01 0.1% reverse silence 1 0.01 0.1% reverse \
      gain -9 highpass 110 treble 3 3500 compand 0.01,0.15 6:-60,-40,-25,-12,0,-6
    loud=$(sox "$tmp/b.wav" -n stats 2>&1 | awk '/^RMS lev/ { print $4 }')
    sox -R "$tmp/b.wav" -C "${3:-4}" "$out/say_$1_$who.ogg" \
      gain -l "$(awk "BEGIN { print -14 - ($loud) }")" gain -4 pad 0.02 0.25 reverb 14 60 30
  done
}

say high_card "High card."
say pair "Pair!"
say color "Color!"
say sequence "Sequence!"
say pure_sequence "Pure sequence!"
say set "Three of a kind!"
say side_show "Side show?"

# The quick phrases of the chat, in their English words. They are many and long: no finer than the voices are.
sed -n 's/^ *PHRASE_CHAT_\([0-9]*\) = "\(.*\)",$/\1 \2/p' "$assets/lua_table/language_eng/table.txt" |
  while read -r number words; do say "phrase$number" "$words" 2 16000; done
