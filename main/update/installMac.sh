#!/bin/bash
# Puts a newer version in the place of the running one: checks the package first, tells by READY_FILE that the
# application may end, then swaps the bundles. Exit status: 10 no input, 11 no package, 12 no application in it, 13 the
# new one couldn't be moved, else that of the command that failed.
set -eu
exec >>"$LOG_FILE" 2>&1

log() { echo "$(date): [update] $*"; }

DMG_PATH=${DMG_PATH:-}
PRODUCT_NAME=${PRODUCT_NAME:-}
READY_FILE=${READY_FILE:-}
APPLICATIONS_FOLDER=${APPLICATIONS_FOLDER:-/Applications}
package_folder='' mount_folder='' stage_folder=''

clean_up() {
  if [ -n "$mount_folder" ]; then
    hdiutil detach "$mount_folder" -quiet || hdiutil detach "$mount_folder" -force -quiet || true
    rmdir "$mount_folder" || true
  fi
  rm -rf ${package_folder:+"$package_folder"} ${stage_folder:+"$stage_folder"} || true
  package_folder='' mount_folder='' stage_folder=''
}
trap clean_up EXIT
trap 'log "stopped"; exit 143' TERM

log "start"
log "DMG_PATH=$DMG_PATH"
log "PRODUCT_NAME=$PRODUCT_NAME"
log "READY_FILE=$READY_FILE"
if [ -z "$DMG_PATH" ] || [ -z "$PRODUCT_NAME" ] || [ -z "$READY_FILE" ]; then
  log "missing env vars"
  exit 10
fi
if [ ! -f "$DMG_PATH" ]; then
  log "dmg not found: $DMG_PATH"
  exit 11
fi

package_folder=$(mktemp -d /tmp/rerovuzuzu-dmg.XXXXXX)
package="$package_folder/package.dmg"
log "copy dmg to: $package"
cp "$DMG_PATH" "$package"
log "verify dmg"
hdiutil verify "$package"

mount_folder=$(mktemp -d /tmp/rerovuzuzu-mnt.XXXXXX)
log "mount dmg to: $mount_folder"
hdiutil attach "$package" -nobrowse -quiet -mountpoint "$mount_folder"

source="$mount_folder/$PRODUCT_NAME.app"
if [ ! -d "$source" ]; then
  log "default app not found: $source, search..."
  source=$(find "$mount_folder" -maxdepth 3 -type d -name '*.app' | head -n 1)
fi
if [ -z "$source" ]; then
  log "source app not found in dmg"
  exit 12
fi
log "source app: $source"

log "verify source codesign"
codesign --verify --deep --strict "$source"
log "assess source spctl"
spctl --assess --type execute "$source"

stage_folder=$(mktemp -d /tmp/rerovuzuzu-app.XXXXXX)
staged="$stage_folder/$PRODUCT_NAME.app"
log "stage app to: $staged"
ditto "$source" "$staged"
xattr -dr com.apple.quarantine "$staged" || true
log "verify staged codesign"
codesign --verify --deep --strict "$staged"
log "assess staged spctl"
spctl --assess --type execute "$staged"

log "preflight ok, signal ready"
touch "$READY_FILE"

destination="$APPLICATIONS_FOLDER/$PRODUCT_NAME.app"
log "wait for old app exit"
for _ in $(seq 80); do
  running=$(ps -axo command=)
  case "$running" in *"$destination"*) sleep 0.25 ;; *) break ;; esac
done

updating="$destination.__updating__"
log "prepare updating path: $updating"
rm -rf "$updating" || true
mv "$staged" "$updating"

log "replace app atomically"
backup=''
if [ -e "$destination" ]; then
  backup="$destination.__backup__.$(date +%s)"
  log "backup old app to: $backup"
  rm -rf "$backup" || true
  mv "$destination" "$backup"
fi
if mv "$updating" "$destination"; then
  log "new app in place"
  [ -z "$backup" ] || rm -rf "$backup" || true
else
  log "move new app failed, try restore backup"
  rm -rf "$destination" || true
  [ -z "$backup" ] || mv "$backup" "$destination" || true
  exit 13
fi

log "detach dmg"
clean_up
log "relaunch"
open -n "$destination"
log "done"
