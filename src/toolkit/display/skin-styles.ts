import type { SkinEntry } from './style-utils.ts'

/** The skin selectors of each tag. */
export const SKIN_KEYS: SkinEntry[] = [
  { name: 'cb', value: 'tv_commandButton,tv_commandButton_icon-style,tv_commandButton.p_TVDisabled' },
  {
    name: 'cil',
    value:
      'tv_commandImageLink,tv_commandImageLink_image,tv_commandImageLink_text,tv_commandImageLink.p_TVDisabled',
  },
  { name: 'cl', value: 'tv_commandLink,tv_commandLink.p_TVDisabled' },
  {
    name: 'cmi',
    value:
      'tv_commandMenuItem,tv_commandMenuItem_menu-item,tv_commandMenuItem_menu-item-icon-style,tv_commandMenuItem_menu-item-text,tv_commandMenuItem.p_TVDisabled',
  },
  { name: 'gb', value: 'tv_goButton,tv_goButton_icon-style,tv_goButton.p_TVDisabled' },
  { name: 'gl', value: 'tv_goLink,tv_goLink.p_TVDisabled' },
  { name: 'i', value: 'tv_image' },
  {
    name: 'm',
    value:
      'tv_menu,tv_menu_bar-item,tv_menu_bar-item-icon-style,tv_menu_bar-item-text,tv_menu_bar-item-open-icon-style,tv_menu.p_TVDisabled',
  },
  { name: 'pfl', value: 'tv_panelFormLayout,TVPanelFormLayoutContentCell,tv_panelFormLayout_label-cell' },
  { name: 'pgl', value: 'tv_panelGroupLayout' },
  {
    name: 'plm',
    value: 'tv_panelLabelAndMessage,tv_panelLabelAndMessage_label,tv_panelLabelAndMessage_content-cell',
  },
  { name: 'se', value: 'tv_separator' },
]

const FONT =
  'font-family:Tahoma,Verdana,Arial,Helvetica,FreeSans,sans-serif;font-weight:normal;font-size:11px'
const BUTTON = `${FONT};color:#003D5B;border-color:transparent;border-style:solid;border-width:1px;border-top-color:#E0E3E8;border-right-color:#606974;border-bottom-color:#606974;border-left-color:#E0E3E8;background-position:top center;background-repeat:repeat-x;background-color:#CCD6E8;background-image:-webkit-linear-gradient(top, #FFFFFF, #CCD6E8);text-decoration:none;white-space:nowrap;margin:0px;padding-top:1px;padding-bottom:3px;padding:1px 1px 0px 2px;padding-left:9px;padding-right:9px`
const BUTTON_ICON =
  'border-width:0px;padding-left:0px;padding-right:0px;padding-bottom:1px;padding-top:1px;vertical-align:-30%'
const LINK = `${FONT};color:#003286;text-decoration:none`

/** The inline style of each skin selector. */
export const SKIN_STYLES: SkinEntry[] = [
  { name: 'tv_panelGroupLayout', value: '' },
  { name: 'tv_image', value: 'border:0px' },
  {
    name: 'tv_separator',
    value:
      'margin-top:3px;margin-bottom:3px;border-left:0px;border-right:0px;border-top:1px solid #ADB6C7;border-bottom:1px solid #FFFFFF',
  },
  { name: 'tv_panelFormLayout', value: '' },
  {
    name: 'TVPanelFormLayoutContentCell',
    value:
      'padding-left:8px;padding-right:0px;text-align:left;font-family:Tahoma,Verdana,Arial,Helvetica,FreeSans,sans-serif;vertical-align:top;padding-top:2px;padding-bottom:0px;padding:1px 0 0 2px',
  },
  {
    name: 'tv_panelFormLayout_label-cell',
    value:
      'padding:0px 6px 0px 0px;padding-left:8px;padding-right:0px;text-align:right;padding-top:3px;padding-bottom:1px',
  },
  { name: 'tv_panelLabelAndMessage', value: '' },
  {
    name: 'tv_panelLabelAndMessage_label',
    value:
      'font-family:Tahoma,Verdana,Arial,Helvetica,FreeSans,sans-serif;font-size:11px;text-align:right;color:#755600;padding:0px 6px 0px 0px;font-weight:normal',
  },
  { name: 'tv_commandButton', value: BUTTON },
  { name: 'tv_commandButton_icon-style', value: BUTTON_ICON },
  { name: 'tv_commandLink', value: LINK },
  {
    name: 'tv_commandImageLink',
    value: `${FONT};white-space:nowrap;text-decoration:none`,
  },
  { name: 'tv_commandImageLink_image', value: 'border:none;vertical-align:middle;display:inline' },
  { name: 'tv_commandImageLink_text', value: 'color:#003286;margin-left:3px;text-decoration:none' },
  { name: 'tv_menu', value: '' },
  {
    name: 'tv_menu_bar-item',
    value: `${FONT};cursor:default;white-space:nowrap;height:17px;padding:3px 1px 1px 1px`,
  },
  { name: 'tv_menu_bar-item-icon-style', value: 'padding-left:3px;padding-right:0px' },
  {
    name: 'tv_menu_bar-item-text',
    value:
      'color:#000000;min-height:16px;display:block;padding:0px 0px 0px 5px;white-space:nowrap;cursor:default;text-decoration:none;padding-left:5px;padding-right:0px;padding-top:1px',
  },
  {
    name: 'tv_menu_bar-item-open-icon-style',
    value:
      'background-repeat:no-repeat;height:7px;background-image:url(menu_l23_button_dropdown_ena.png);background-position:center bottom;width:9px;padding-left:3px;padding-right:3px',
  },
  { name: 'tv_commandMenuItem', value: '' },
  {
    name: 'tv_commandMenuItem_menu-item',
    value: `${FONT};color:#333333;height:21px;background-color:transparent`,
  },
  {
    name: 'tv_commandMenuItem_menu-item-icon-style',
    value:
      'background-image:none;padding:0px;cursor:default;text-decoration:none;background-color:transparent;text-align:center;width:21px;border-top:none;border-bottom:none',
  },
  {
    name: 'tv_commandMenuItem_menu-item-text',
    value:
      'background-color:#FFFFFF;background-image:none;cursor:default;text-decoration:none;color:#000000;white-space:nowrap;padding:0px 10px 0px 0px;border-top:none;border-bottom:none',
  },
  { name: 'tv_goButton', value: BUTTON },
  { name: 'tv_goButton_icon-style', value: BUTTON_ICON },
  { name: 'tv_goLink', value: LINK },
]
