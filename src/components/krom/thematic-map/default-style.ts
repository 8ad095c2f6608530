/** How maps look, unless the page or its style sheets say otherwise. */
export const DefaultThematicMapStyle = {
  areaSelected: { borderColor: '#000000', borderWidth: '1.5px' },
  areaHover: { borderColor: '#FFFFFF', borderWidth: '2.0px' },
  marker: { scaleX: 1, scaleY: 1, type: 'circle' },
  legend: { position: 'auto' },
}
